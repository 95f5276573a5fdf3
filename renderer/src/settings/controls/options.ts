export interface Option<Value extends string = string> {
  readonly value: Value;
  readonly text: string;
}

export function optsOf<Value extends string>(
  values: readonly Value[],
  texts: Readonly<Partial<Record<Value, string>>>,
): readonly Option<Value>[] {
  return values.map((value) => ({ value, text: texts[value] ?? value }));
}

/** The option that a stored text means, else `def`. */
export function pickOptValue<Value extends string>(
  options: readonly Option<Value>[],
  raw: string | undefined,
  def: Value,
): Value {
  const text = raw?.trim() ?? '';
  const option =
    options.find(({ value }) => value === text) ??
    options.find(({ value }) => value.toLowerCase() === text.toLowerCase());
  return option?.value ?? def;
}

export function textOfOption(options: readonly Option[], value: string): string {
  return options.find((option) => option.value === value)?.text ?? value;
}
