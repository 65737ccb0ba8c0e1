/**
 * The operator's servers and files may write null where they have nothing to say. Left out, it gets the default that
 * its reader has for a missing field, and a list holds only what is there.
 */
export function withoutNulls<Json>(json: Json): Json {
  if (Array.isArray(json)) return json.filter((item) => item !== null).map(withoutNulls) as Json
  if (json === null || typeof json !== 'object') return json
  const fields = Object.entries(json).filter(([, value]) => value !== null)
  return Object.fromEntries(fields.map(([name, value]) => [name, withoutNulls(value)])) as Json
}
