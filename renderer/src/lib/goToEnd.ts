/** Puts the cursor behind the existing text, so that the user continues it. */
export const goToEnd = (field: HTMLTextAreaElement | null) =>
  field?.setSelectionRange(field.value.length, field.value.length);
