/**
 * Pairs stored values with their display texts, in the order of the values; the Record type
 * demands a text for each value.
 */
export interface Option<Value extends string = string> {
  readonly value: Value;
  readonly text: string;
}

export function optsOf<Value extends string>(
  values: readonly Value[],
  texts: Readonly<Record<Value, string>>,
): readonly Option<Value>[] {
  return values.map((value) => ({ value, text: texts[value] }));
}
