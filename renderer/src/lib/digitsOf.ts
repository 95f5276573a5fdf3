/** The digits of a typed text. Chinese input methods may write them in full width. */
export const digitsOf = (text: string): string => text.normalize('NFKC').replace(/\D/g, '');
