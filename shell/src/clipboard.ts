import type { ShellClipboard } from './api';
import type { Page } from './browser/page';

/**
 * Writes to the system's clipboard through one of our pages, because a browser can write text, HTML
 * and an image at once on every system.
 */
export function createClipboard(findPage: () => Promise<Page | undefined>): ShellClipboard {
  async function write(forms: Record<string, string>): Promise<void> {
    const page = await findPage();
    if (!page) throw new Error('没有可用的窗口，无法写入剪贴板');
    const { executionContextId } = await page.send<{ executionContextId: number }>(
      'Page.createIsolatedWorld',
      { frameId: page.id, worldName: 'clipboard' },
    );
    // The browser writes only for a page that has the focus, which a native box may have taken.
    await page.send('Emulation.setFocusEmulationEnabled', { enabled: true });
    try {
      const { exceptionDetails } = await page.send<{
        exceptionDetails?: { exception?: { description?: string } };
      }>('Runtime.callFunctionOn', {
        executionContextId,
        functionDeclaration: `async (forms) => {
          const items = Object.entries(forms).map(([type, base64]) =>
            [type, new Blob([Uint8Array.from(atob(base64), (char) => char.charCodeAt(0))], { type })]);
          await navigator.clipboard.write([new ClipboardItem(Object.fromEntries(items))]);
        }`,
        arguments: [{ value: forms }],
        awaitPromise: true,
        userGesture: true,
      });
      if (exceptionDetails)
        throw new Error(`无法写入剪贴板：${exceptionDetails.exception?.description ?? ''}`);
    } finally {
      page.tell('Emulation.setFocusEmulationEnabled', { enabled: false });
    }
  }

  const base64 = (data: string | Uint8Array) => Buffer.from(data as string).toString('base64');
  return {
    writeText: (text) => write({ 'text/plain': base64(text) }),
    async write({ text, html, image }) {
      const forms: Record<string, string> = {};
      if (text !== undefined) forms['text/plain'] = base64(text);
      if (html !== undefined) forms['text/html'] = base64(html);
      if (image && !image.empty) forms['image/png'] = base64(await image.toPng());
      await write(forms);
    },
  };
}
