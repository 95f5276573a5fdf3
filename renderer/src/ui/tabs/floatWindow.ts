/** Whether this page runs in a floating window; its tabs go back to the main window. */
export const IS_FLOAT_WIN = globalThis.document?.body?.classList.contains('float-window-mode');
