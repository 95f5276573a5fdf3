/** Chinese input methods may write them in full width. */
const digitsOf = (text: string) => text.normalize('NFKC').replace(/\D/g, '');

/**
 * The digits in a field for a number. Whatever else was typed leaves it at once, and the cursor stays:
 * a field that React corrects has it at the end, where the next digit would go.
 */
export function typedDigits(field: HTMLInputElement): string {
  const { value, selectionStart } = field;
  const digits = digitsOf(value);
  if (digits !== value) {
    const cursor = digitsOf(value.slice(0, selectionStart ?? undefined)).length;
    field.value = digits;
    field.setSelectionRange(cursor, cursor);
  }
  return digits;
}
