/** Chinese input methods may type full-width digits. */
const digitsOf = (text: string) => text.normalize('NFKC').replace(/\D/g, '');

/**
 * Returns the digits in a field and removes all other characters from it. Sets the cursor itself,
 * because React would move it to the end when it corrects the field.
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
