import { useLoading } from '../../ui/useLoading';

/** The stored board of a case as JSON; undefined until it is read. */
export function useSavedBoard(uid: string | undefined): string | undefined {
  const { value } = useLoading(
    async () => (uid === undefined ? undefined : desk.qimen.getCase(uid)),
    [uid],
    { subjects: ['cases'] },
  );
  return value?.chartJson ?? undefined;
}
