import { SCHEME_PATH } from './facts';

/**
 * The browser refuses `fetch` for schemes that it does not know, so ours are fetched through our
 * origin.
 */
export function reachSchemes(schemes: string[]): void {
  const browserFetch = window.fetch;
  window.fetch = (input, init) => {
    const url = input instanceof Request ? input.url : String(input);
    if (!schemes.some((scheme) => url.startsWith(`${scheme}:`))) return browserFetch(input, init);
    return browserFetch(
      `${SCHEME_PATH}?${new URLSearchParams({ url: new URL(url).href }).toString()}`,
      init,
    );
  };
}
