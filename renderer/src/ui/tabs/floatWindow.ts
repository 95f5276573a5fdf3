/** True if this page runs in a floating window. */
export const IS_FLOAT_WIN = globalThis.document?.body?.classList.contains('float-window-mode');
