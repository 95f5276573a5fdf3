/**
 * While a dialog is open, the page below must not be replaced: the dialog may be part of it and
 * would be removed too.
 */
export const isDialogOpen = (): boolean => document.querySelector('dialog:modal') !== null;
