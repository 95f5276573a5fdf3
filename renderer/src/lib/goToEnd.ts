/** A text that stands there already is written on at its end. */
export const goToEnd = (field: HTMLTextAreaElement | null) =>
  field?.setSelectionRange(field.value.length, field.value.length);
