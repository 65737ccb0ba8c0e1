/**
 * Removes all nulls from JSON, because the operator's servers and files may write null for a missing value. So readers
 * use their default for a missing field, and lists have only real items.
 */
export function withoutNulls<Json>(json: Json): Json {
  if (Array.isArray(json)) return json.filter((item) => item !== null).map(withoutNulls) as Json
  if (json === null || typeof json !== 'object') return json
  const fields = Object.entries(json).filter(([, value]) => value !== null)
  return Object.fromEntries(fields.map(([name, value]) => [name, withoutNulls(value)])) as Json
}
