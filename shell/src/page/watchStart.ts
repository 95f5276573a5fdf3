import type { Notice } from './facts';

/** A page may be slow, such as while a virus scanner looks through its files. */
const PATIENCE_MS = 30_000;

const SLOW = '界面还没有打开，可能是电脑正忙，或杀毒软件正在检查文件。可以再等一会儿，也可以重试。';
const FAILED = '界面没有能打开。请重试；若仍失败，请重新安装或联系支持。';

/**
 * Reports when the page's own scripts have run to their end, or that one of them has failed. Until
 * then the window is empty, so the user is offered a new try here.
 */
export function watchStart(notify: (notice: Notice) => void): void {
  let hint: HTMLElement | undefined;
  const offerRetry = (text: string) => {
    hint?.remove();
    hint = hintWith(text);
    document.body.append(hint);
  };
  const patience = setTimeout(() => {
    // Nothing is drawn while the document waits for a script with this attribute.
    for (const script of document.scripts) script.removeAttribute('blocking');
    offerRetry(SLOW);
  }, PATIENCE_MS);

  async function run(): Promise<void> {
    const scripts = document.querySelectorAll<HTMLScriptElement>('script[type=module]');
    try {
      // A module runs only once, so this waits for the run that the document has started.
      await Promise.all(Array.from(scripts, ({ src }) => import(src)));
      notify({ kind: 'started' });
      hint?.remove();
    } catch (error) {
      hint?.remove();
      const isTold = document.body.innerText.trim() !== '';
      notify({ kind: 'failed', reason: String(error), isTold });
      if (!isTold) offerRetry(FAILED);
    }
    clearTimeout(patience);
  }
  addEventListener('DOMContentLoaded', () => void run());
}

/** Needs no style sheet, because that may be what is missing. */
function hintWith(text: string): HTMLElement {
  const hint = document.createElement('div');
  hint.style.cssText =
    'position:fixed;inset:0;display:grid;place-content:center;justify-items:center;gap:16px;' +
    'padding:24px;font:15px/1.7 system-ui,sans-serif;color:#333;background:#f5f6fa';
  const button = document.createElement('button');
  button.textContent = '重试';
  button.style.cssText =
    'padding:5px 20px;font:inherit;color:inherit;background:#fff;border:1px solid #ccc;' +
    'border-radius:6px;cursor:pointer';
  button.addEventListener('click', () => location.reload());
  hint.append(text, button);
  return hint;
}
