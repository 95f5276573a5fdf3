/** What lies below an open dialog stays as it is: the dialog may belong to it, and would go with it. */
export const isDialogOpen = (): boolean => document.querySelector('dialog:modal') !== null;
