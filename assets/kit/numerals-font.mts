/**
 * Makes the font "Numerals" of the strokes in art/numerals.json, so that numbers that change can be
 * written in them, and of the cards' suits: `npx tsx assets/kit/numerals-font.mts`. The result is art/numerals.ttf.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

interface Point {
  x: number
  y: number
}
interface OutlinePoint extends Point {
  /** Off the curve it is the control point between its neighbours. */
  on: boolean
}
/** A place on a stroke with the direction there, and whether the stroke bends sharply behind it. */
interface Place extends Point {
  dx: number
  dy: number
}

/**
 * Taken from the script's own folder, so the paths hold whatever directory the command is run in.
 */
const art = join(import.meta.dirname, 'art')
const { height, stroke, gap, glyphs } = JSON.parse(readFileSync(join(art, 'numerals.json'), 'utf8')) as {
  height: number
  stroke: number
  gap: number
  glyphs: Record<string, { width: number; path: string }>
}

const EM = 2048
/** Numerals are three quarters of the type size high, like the digits of the system's letters. */
const SCALE = (EM * 0.75) / height
/**
 * The path in the JSON is a stroke's centre line, so each side of it lies half the stroke's width
 * away.
 */
const HALF = stroke / 2

/**
 * The direction gets length 1: from (0, 0) to (3, 4) it is (0.6, 0.8). For two equal points `|| 1`
 * avoids a division by zero, and the direction is (0, 0).
 */
const place = (from: Point, to: Point, at: Point): Place => {
  const length = Math.hypot(to.x - from.x, to.y - from.y) || 1
  return { ...at, dx: (to.x - from.x) / length, dy: (to.y - from.y) / length }
}

const bezier = (p: Point[], t: number): Point => {
  const [a, b, c, d] = [(1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3]
  const sum = (key: 'x' | 'y') => a * p[0]![key] + b * p[1]![key] + c * p[2]![key] + d * p[3]![key]
  return { x: sum('x'), y: sum('y') }
}

/** Along an ellipse, the shorter way. It grows where it is too small to reach, as browsers have it. */
function arc(from: Point, to: Point, rx: number, ry: number, clockwise: boolean): (t: number) => Point {
  // With y multiplied by rx / ry the ellipse becomes a circle of radius rx, so the centre and the
  // angles are found there, and the result's y is divided by it again. The two ends must differ,
  // because `half` is a divisor below.
  const squeeze = rx / ry
  const [dx, dy] = [(to.x - from.x) / 2, ((to.y - from.y) / 2) * squeeze]
  const half = Math.hypot(dx, dy)
  // Without this minimum the root below would be of a negative number where the ends are too far
  // apart. With it the centre falls in the middle between them.
  const radius = Math.max(rx, half)
  // How far the centre lies from the middle of the chord, as a multiple of half the chord. From
  // (0, 0) to (6, 0) with radius 5, `half` is 3 and the distance 4, so `away` is 4/3 and the
  // clockwise centre is (3, 4).
  const away = (Math.sqrt(radius ** 2 - half ** 2) / half) * (clockwise ? 1 : -1)
  const middle = { x: from.x + dx - dy * away, y: from.y * squeeze + dy + dx * away }
  const start = Math.atan2(from.y * squeeze - middle.y, from.x - middle.x)
  const turn = 2 * Math.asin(half / radius) * (clockwise ? 1 : -1)
  return (t) => {
    const angle = start + turn * t
    return { x: middle.x + Math.cos(angle) * radius, y: (middle.y + Math.sin(angle) * radius) / squeeze }
  }
}

/** The strokes of a path as runs of places; every command begins a run of its own. */
function readPath(path: string): { runs: Place[][]; closed: boolean }[] {
  const strokes: { runs: Place[][]; closed: boolean }[] = []
  // A minus or a second decimal point begins a new number, so "10-5" gives 10 and -5. An arc's
  // flags must stand apart from the number behind them, since "01" would be read as one number.
  const tokens = path.match(/[a-z]|-?(?:\d+\.?\d*|\.\d+)/gi) ?? []
  let at: Point = { x: 0, y: 0 }
  let start = at
  /** The second control point of the last curve. */
  let handle = at
  let index = 0
  let command = ''
  // Each call uses up a token, so the calls must come in the order in which the path has its
  // numbers.
  const number = () => Number(tokens[index++])
  const line = (to: Point) => {
    // A line without length is left out, since it has no direction. So Z adds nothing when the pen
    // is already back at the start.
    if (to.x !== at.x || to.y !== at.y) strokes.at(-1)!.runs.push([place(at, to, at), place(at, to, to)])
    at = to
  }
  // Takes count + 1 places and gets the direction from two points just around each. At both ends
  // `step` is therefore called with a t slightly outside 0 to 1 and must work there too.
  const curve = (step: (t: number) => Point, count: number) => {
    const run: Place[] = []
    for (let i = 0; i <= count; i++) {
      const t = i / count
      run.push(place(step(t - 1e-4), step(t + 1e-4), step(t)))
    }
    strokes.at(-1)!.runs.push(run)
    at = step(1)
  }
  while (index < tokens.length) {
    // Without a new letter the last command is repeated with the next numbers.
    if (/[a-z]/i.test(tokens[index]!)) command = tokens[index++]!
    const relative = command === command.toLowerCase()
    const point = (): Point => ({ x: number() + (relative ? at.x : 0), y: number() + (relative ? at.y : 0) })
    switch (command.toUpperCase()) {
      case 'M':
        at = start = point()
        strokes.push({ runs: [], closed: false })
        // Further pairs of numbers behind a move are lines: "M0 0 10 0" moves to (0, 0) and draws
        // to (10, 0).
        command = relative ? 'l' : 'L'
        break
      case 'L':
        line(point())
        break
      case 'H':
        line({ x: number() + (relative ? at.x : 0), y: at.y })
        break
      case 'V':
        line({ x: at.x, y: number() + (relative ? at.y : 0) })
        break
      case 'C':
      case 'S': {
        // The last control point reflected at the pen: with the pen at (10, 0) and the handle at
        // (8, 2) it is (12, -2). Other commands leave `handle` as it is, so S belongs directly
        // behind C or S.
        const mirrored = { x: 2 * at.x - handle.x, y: 2 * at.y - handle.y }
        // All relative points are measured from the curve's beginning, because `at` moves only
        // when `curve` has finished.
        const points = [at, command.toUpperCase() === 'S' ? mirrored : point(), point(), point()]
        handle = points[2]!
        curve((t) => bezier(points, t), 6)
        break
      }
      case 'A': {
        const [rx, ry] = [number(), number()]
        // None is turned, and none is longer than half its ellipse.
        index += 2
        const clockwise = number() === 1
        curve(arc(at, point(), rx, ry, clockwise), 8)
        break
      }
      case 'Z':
        line(start)
        strokes.at(-1)!.closed = true
        break
    }
  }
  return strokes
}

/**
 * The sine of the angle between two directions, positive for a clockwise turn in the drawing,
 * where y points down: right and then down gives 1. A full reversal gives 0, like no turn at all.
 */
const turnOf = (a: Place, b: Place) => a.dx * b.dy - a.dy * b.dx

/** Runs that go on in nearly the same direction become one. */
function joinRuns({ runs, closed }: { runs: Place[][]; closed: boolean }) {
  const joined: Place[][] = []
  const corners: [Place, Place][] = []
  for (const run of runs) {
    const before = joined.at(-1)?.at(-1)
    // 0.12 is a turn of about 7 degrees. The run's first place is dropped because it repeats the
    // end of the run before.
    if (before && Math.abs(turnOf(before, run[0]!)) < 0.12) joined.at(-1)!.push(...run.slice(1))
    else {
      if (before) corners.push([before, run[0]!])
      joined.push([...run])
    }
  }
  const [first, last] = [joined[0]![0]!, joined.at(-1)!.at(-1)!]
  // A closed stroke also has a corner where its end meets its beginning. The loop can't see that
  // one, as it compares only neighbours.
  if (closed && Math.abs(turnOf(last, first)) >= 0.12) corners.push([last, first])
  return { joined, corners }
}

/**
 * Where two lines meet, each given by a point and a direction. For nearly parallel ones there is
 * no usable point, and the null makes `side` join its points with a straight edge.
 */
const cross = (a: Point, da: Point, b: Point, db: Point): Point | null => {
  const det = da.x * db.y - da.y * db.x
  if (Math.abs(det) < 0.01) return null
  const t = ((b.x - a.x) * db.y - (b.y - a.y) * db.x) / det
  return { x: a.x + da.x * t, y: a.y + da.y * t }
}

/** One side of a run: points on the curve, and between them where the tangents meet. */
function side(run: Place[], by: number): OutlinePoint[] {
  const points: OutlinePoint[] = []
  let before: Place | null = null
  for (const at of run) {
    // Moved at a right angle to the direction: for a stroke to the right, a positive `by` is below
    // it in the drawing. With 0 the points stay on the path, which `filled` uses.
    const moved = { ...at, x: at.x - at.dy * by, y: at.y + at.dx * by }
    const control = before && cross(before, { x: before.dx, y: before.dy }, moved, { x: moved.dx, y: moved.dy })
    if (control) points.push({ ...control, on: false })
    points.push({ x: moved.x, y: moved.y, on: true })
    before = moved
  }
  return points
}

/** What reaches above or below the numerals' height is cut off. Only straight edges do. */
function cut(points: OutlinePoint[], limit: number, keep: 1 | -1): OutlinePoint[] {
  // With `keep` 1 the part from `limit` downwards in the drawing stays, with -1 the part above it.
  const inside = (p: Point) => (p.y - limit) * keep >= 0
  // Shapes that overstep by less than 0.3 are only pressed flat onto the limit. This keeps their
  // curves, which the cutting below would treat as straight edges.
  if (points.every((p) => inside(p) || Math.abs(p.y - limit) < 0.3))
    return points.map((p) => (inside(p) ? p : { ...p, y: limit }))
  // Goes around the edges, the first of which comes from the last point. Where an edge crosses the
  // limit a point is added: from (0, -4) to (10, 6) with limit 0 it is (4, 0). A shape wholly
  // outside becomes empty.
  return points.flatMap((to, i) => {
    const from = points.at(i - 1)!
    const edge =
      inside(from) === inside(to)
        ? []
        : [{ x: from.x + ((to.x - from.x) * (limit - from.y)) / (to.y - from.y), y: limit, on: true }]
    return inside(to) ? [...edge, to] : edge
  })
}

/**
 * Twice the area, with a sign that tells the direction: positive is clockwise in the drawing.
 */
const area = (points: Point[]) =>
  points.reduce((sum, p, i) => sum + points.at(i - 1)!.x * p.y - p.x * points.at(i - 1)!.y, 0)

function outline(path: string): OutlinePoint[][] {
  const shapes: OutlinePoint[][] = []
  for (const stroke of readPath(path)) {
    const { joined, corners } = joinRuns(stroke)
    // One side forwards and the other backwards make a closed shape around the run.
    for (const run of joined) shapes.push([...side(run, HALF), ...side(run, -HALF).reverse()])
    for (const [a, b] of corners) {
      // The gap at a corner is on the outer side of the turn. With HALF 5, a corner at (0, 0) from
      // right to down gives p (0, -5), q (5, 0) and the tip (5, -5).
      const by = turnOf(a, b) > 0 ? -HALF : HALF
      const [p, q] = [side([a], by)[0]!, side([b], by)[0]!]
      // Never null, because corners turn by at least 0.12 and `cross` gives up only below 0.01.
      const tip = cross(p, { x: a.dx, y: a.dy }, q, { x: b.dx, y: b.dy })!
      // It reaches a little into both strokes, so that no seam shows.
      const back = (from: Point, x: number, y: number) => ({ x: from.x + x, y: from.y + y, on: true })
      shapes.push([back(a, b.dx - a.dx, b.dy - a.dy), back(p, -a.dx, -a.dy), back(tip, 0, 0), back(q, b.dx, b.dy)])
    }
  }
  // Shapes that were cut away are dropped, and the rest all run the same way round. Overlapping
  // shapes then add up when filled, where opposite directions would cancel out and leave holes.
  return shapes
    .map((points) => cut(cut(points, 0, 1), height, -1))
    .filter((points) => points.length > 2)
    .map((points) => (area(points) < 0 ? points.reverse() : points))
}

/** A filled path; what stands inside its first shape is cut out of it. */
const filled = (path: string): OutlinePoint[][] =>
  readPath(path).map(({ runs }, index) => {
    const points = runs.flatMap((run) => side(run, 0))
    // The first shape runs clockwise and the later ones the other way, which is what makes them
    // holes.
    return area(points) < 0 === (index === 0) ? points.reverse() : points
  })

// The file

class Bytes {
  readonly list: number[] = []
  u8(...values: number[]) {
    for (const v of values) this.list.push(v & 255)
    return this
  }
  /**
   * The high byte comes first, as font files need it. Negative numbers become two's complement:
   * -200 is written as FF 38.
   */
  u16(...values: number[]) {
    for (const v of values) this.u8(v >> 8, v)
    return this
  }
  u32(...values: number[]) {
    for (const v of values) this.u16(v >>> 16, v & 65535)
    return this
  }
  pad() {
    while (this.list.length % 4) this.u8(0)
    return this
  }
}

interface Glyph {
  code: number
  advance: number
  /** Where its shapes begin. */
  start: number
  shapes: { x: number; y: number; on: boolean }[][]
}

/**
 * Turns y around, since in the font it points up from the baseline: the drawing's bottom edge
 * becomes 0 and its top edge 1536. `left` is in the drawing's units.
 */
const scaled = (shapes: OutlinePoint[][], left = 0) =>
  shapes.map((points) =>
    points.map(({ x, y, on }) => ({ x: Math.round((x + left) * SCALE), y: Math.round((height - y) * SCALE), on })),
  )

/** The characters of the suits: small ones are plain, on large ones there is a light. */
const SUITS = { diamonds: '♦♢', clubs: '♣♧', hearts: '♥♡', spades: '♠♤' }

const suits: Glyph[] = Object.entries(SUITS).flatMap(([suit, signs]) => {
  const drawing = readFileSync(join(art, 'cards', `suit-${suit}.svg`), 'utf8')
  return ['whole', 'shine'].map((look, i) => {
    // The pattern needs `class` directly before `d` in the drawing, for both looks. Their order
    // matches the two signs of the suit.
    const [, path = ''] = new RegExp(`class="${look}" d="([^"]*)"`).exec(drawing) ?? []
    const shapes = scaled(filled(path))
    const start = Math.min(...shapes.flat().map(({ x }) => x))
    return { code: signs.codePointAt(i)!, advance: Math.round(height * SCALE), start, shapes }
  })
})

/**
 * Characters that borrow another's strokes. A font maps single characters, so the drawing "10" is
 * left out by the length filter below and is reached only through T and ⑩.
 */
const SAME: Record<string, string> = { '×': 'x', '−': '-', '⑩': '10', T: '10', a: 'A' }

const numerals: Glyph[] = Object.entries(glyphs)
  .filter(([char]) => char.length === 1)
  .concat(Object.entries(SAME).map(([char, like]) => [char, glyphs[like]!]))
  .map(([char, { width, path }]) => ({
    code: char.codePointAt(0)!,
    advance: Math.round((width + gap) * SCALE),
    start: 0,
    shapes: scaled(outline(path), gap / 2),
  }))

/**
 * The character table must be in ascending order, and its glyph numbers are counted from this
 * list.
 */
const drawn = [...numerals, ...suits].sort((a, b) => a.code - b.code)

/**
 * Glyph 0 stands for characters that the font lacks. It shifts the others, so `drawn[i]` is glyph
 * i + 1.
 */
const all: Glyph[] = [{ code: 0, advance: EM / 2, start: 0, shapes: [] }, ...drawn]

const bounds = (points: Point[]) => [
  Math.min(...points.map((p) => p.x)),
  Math.min(...points.map((p) => p.y)),
  Math.max(...points.map((p) => p.x)),
  Math.max(...points.map((p) => p.y)),
]

function glyfAndLoca() {
  const glyf = new Bytes()
  const loca = new Bytes()
  for (const { shapes } of all) {
    // The offset is noted before the glyph is written. A glyph without points adds nothing, so its
    // offset equals the next one, which marks it as empty.
    loca.u32(glyf.list.length)
    const points = shapes.flat()
    if (points.length === 0) continue
    glyf.u16(shapes.length, ...bounds(points))
    let end = -1
    for (const shape of shapes) {
      // The number of each shape's last point, counted through the whole glyph: shapes of 4 and 3
      // points give 3 and 6.
      end += shape.length
      glyf.u16(end)
    }
    glyf.u16(0)
    // Bit 6 says that contours overlap.
    points.forEach((p, i) => {
      glyf.u8((p.on ? 1 : 0) | (i === 0 ? 64 : 0))
    })
    // First all x, then all y, each as the 16-bit difference from the point before. The
    // differences run on from one shape to the next, so `last` must not be reset between them.
    for (const key of ['x', 'y'] as const) {
      let last = 0
      for (const p of points) {
        glyf.u16(p[key] - last)
        last = p[key]
      }
    }
    glyf.pad()
  }
  return { glyf, loca: loca.u32(glyf.list.length) }
}

function cmap() {
  const codes = drawn.map((g) => g.code)
  // One segment for each character, and the closing one for 0xffff that the format demands.
  const segments = codes.length + 1
  const power = 2 ** Math.floor(Math.log2(segments))
  const table = new Bytes().u16(0, 1, 3, 1).u32(12)
  table.u16(4, 16 + segments * 8, 0, segments * 2, power * 2, Math.log2(power), (segments - power) * 2)
  table.u16(...codes, 0xffff, 0, ...codes, 0xffff)
  // Added to the character's code modulo 65536, this gives the glyph: if "0" (48) came first, -47
  // would lead to glyph 1. The closing segment's 1 turns 0xffff into glyph 0.
  return table.u16(...codes.map((code, i) => i + 1 - code), 1).u16(...codes.map(() => 0), 0)
}

function names() {
  const texts = { 1: 'Numerals', 2: 'Regular', 4: 'Numerals', 6: 'Numerals' }
  const table = new Bytes().u16(0, Object.keys(texts).length, 6 + Object.keys(texts).length * 12)
  const letters = new Bytes()
  for (const [id, text] of Object.entries(texts)) {
    // Lengths and offsets are in bytes, two for each letter. The offset must be read before the
    // text's letters are added.
    table.u16(3, 1, 0x409, Number(id), text.length * 2, letters.list.length)
    for (const char of text) letters.u16(char.charCodeAt(0))
  }
  return table.u8(...letters.list)
}

function build(): Buffer {
  const { glyf, loca } = glyfAndLoca()
  const box = bounds(all.flatMap((g) => g.shapes.flat()))
  const widest = Math.max(...all.map((g) => g.advance))
  const most = Math.max(...all.map((g) => g.shapes.flat().length))
  // The middle of a line is that of the numerals.
  const ascent = Math.round(EM * 0.97)
  // Rounded, these are 1987 and 451, so the line's middle is (1987 - 451) / 2 = 768, half of the
  // numerals' height of 1536.
  const descent = Math.round(EM * 0.22)
  // The keys stand in the byte order of their tags, as the file's directory needs them, so a new
  // table must go in its sorted place.
  const tables: Record<string, Bytes> = {
    'OS/2': new Bytes()
      .u16(4, EM / 2, 700, 5, 0, EM / 2, EM / 2, 0, 0, EM / 2, EM / 2, 0, 0, 100, 500, 0)
      .u8(...Array(10).fill(0))
      .u32(1, 0, 0, 0, 0x20202020)
      .u16(0x40, drawn[0]!.code, drawn.at(-1)!.code, ascent, -descent, 0, ascent, descent)
      .u32(1, 0)
      .u16(Math.round(EM * 0.55), Math.round(EM * 0.75), 0, 32, 1),
    cmap: cmap(),
    glyf,
    head: new Bytes()
      .u32(0x10000, 0x10000, 0, 0x5f0f3cf5)
      .u16(3, EM)
      .u32(0, 0, 0, 0)
      .u16(...box, 0, 8, 2, 1, 0),
    hhea: new Bytes().u32(0x10000).u16(ascent, -descent, 0, widest, 0, 0, box[2]!, 1, 0, 0, 0, 0, 0, 0, 0, all.length),
    hmtx: new Bytes(),
    loca,
    maxp: new Bytes().u32(0x10000).u16(all.length, most, 64, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0),
    name: names(),
    post: new Bytes().u32(0x30000, 0).u16(-200, 100).u32(0, 0, 0, 0, 0),
  }
  // Must follow the order of `all`, and be done before the lengths and sums are taken below.
  for (const g of all) tables.hmtx!.u16(g.advance, g.start)

  const entries = Object.entries(tables)
  const power = 2 ** Math.floor(Math.log2(entries.length))
  const file = new Bytes().u32(0x10000)
  file.u16(entries.length, power * 16, Math.log2(power), (entries.length - power) * 16)
  // The data begins behind the header of 12 bytes and 16 bytes for each table: 172 with ten
  // tables.
  let offset = 12 + entries.length * 16
  for (const [tag, table] of entries) {
    // Read before `pad`, because the directory gives the length without the filling zeros, while
    // the next offset counts them.
    const length = table.list.length
    const { list } = table.pad()
    let sum = 0
    // Adds the table up as 32-bit numbers, for which the padding to four bytes is needed. `>>> 0`
    // keeps the sum within 32 bits and positive.
    for (let i = 0; i < list.length; i += 4)
      sum = (sum + ((list[i]! << 24) | (list[i + 1]! << 16) | (list[i + 2]! << 8) | list[i + 3]!)) >>> 0
    file.u8(...[...tag].map((c) => c.charCodeAt(0))).u32(sum, offset, length)
    offset += list.length
  }
  return Buffer.concat([Buffer.from(file.list), ...entries.map(([, table]) => Buffer.from(table.list))])
}

writeFileSync(join(art, 'numerals.ttf'), build())
