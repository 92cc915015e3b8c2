/** What an input of a measuring block measures, by its type code. A scaled input measures a current or a voltage. */
export function inputKind(type: number): 'scaled' | 'temperature' | 'contact' | undefined {
  if (type >= 3000) return 'contact';
  if (type >= 2000) return 'temperature';
  return type >= 1000 ? 'scaled' : undefined;
}
