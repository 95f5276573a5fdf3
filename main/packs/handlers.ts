import type { HandlersOf } from '../registry/bind';
import { getPackBook, getPackEntries } from './content';

export const packHandlers: HandlersOf<'pack'> = {
  list: () => ({ list: [], remoteOk: false }),
  download: (packId) => Promise.reject(new Error(`当前版本还不能下载内容包：${packId}`)),
  delete: () => {},
  entries: getPackEntries,
  book: getPackBook,
  silentCheck: () => {},
  failures: () => [],
};
