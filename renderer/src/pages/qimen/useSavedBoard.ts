import { useReloaded } from '../../ui/useLoaded';

/** The stored board of a case as JSON; undefined until it is read. */
export function useSavedBoard(uid: string | undefined): string | undefined {
  const load = async () => {
    if (uid === undefined) return undefined;
    try {
      return { uid, json: (await desk.qimen.getCase(uid))?.chartJson ?? undefined };
    } catch (error) {
      console.warn('[qimen] 读取案例 %s 原存的局失败：', uid, error);
      return undefined;
    }
  };
  const [saved] = useReloaded(load, ['cases'], uid);
  return saved?.uid === uid ? saved?.json : undefined;
}
