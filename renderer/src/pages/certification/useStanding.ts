/*
 * Reads what the service knows of the user's certification and offers it to the pages as one
 * `Standing`. The requests run side by side, and one that fails is replaced by an empty value, so
 * the other parts still appear. The failures are summed up in `error` and `isLoginRefused`, and
 * the latter feeds the login offer, which gets `reload`.
 */
import { type CertRecord, errMsg, type ExamLevelStatus } from '@vondrel/bridge';
import { useApp, useLoginOffer, useOnline } from '../../app';
import { needsLogin } from '../../lib/serviceFailures';
import { LEVEL_CARDS, type Level } from './levels';

export interface Standing {
  statusMap: Readonly<Partial<Record<Level, ExamLevelStatus>>>;
  /** The valid ones, the newest first. */
  certRecords: readonly CertRecord[];
  /** The user's certified level; empty without a certificate. */
  userCert: string;
  /** Why some part couldn't be read. */
  error: string;
  isLoginRefused: boolean;
}

const NOTHING: Standing = {
  statusMap: {},
  certRecords: [],
  userCert: '',
  error: '',
  isLoginRefused: false,
};
/** How many certificates are read. Older ones are displayed without their number. */
const RECORDS = 5;

/** What the service knows of the user's certification. */
export function useStanding() {
  const uid = useApp((app) => app.user?.uid);
  const userReady = useApp((app) => app.userReady);
  const { value, reload } = useOnline(
    async () => (uid === undefined ? NOTHING : readStanding()),
    [uid],
  );
  // Until this is true, `standing` is the empty one, so callers need the flag to tell "not read
  // yet" from "no certificate".
  const isKnown = userReady && value !== undefined;
  const standing = isKnown ? value : NOTHING;
  const onLogin = useLoginOffer(standing.isLoginRefused, reload);
  return { uid, isKnown, standing, reload, onLogin };
}

async function readStanding(): Promise<Standing> {
  let error = '';
  let isLoginRefused = false;
  // Makes a catch handler that records the failure and returns the given value. The first failure
  // to arrive sets the message, and a single refused login is enough to set the flag.
  const orElse =
    <Value>(value: Value) =>
    (failure: unknown): Value => {
      error ||= errMsg(failure);
      isLoginRefused ||= needsLogin(failure);
      return value;
    };
  // Since every request has its own handler, a refused one doesn't make `Promise.all` drop the
  // others.
  const [statuses, { records }, { certLevel }] = await Promise.all([
    Promise.all(
      LEVEL_CARDS.map(({ level }) =>
        desk.exam.levelStatus(level).catch(orElse<ExamLevelStatus | undefined>(undefined)),
      ),
    ),
    desk.exam.certHistory(1, RECORDS).catch(orElse({ records: [] as CertRecord[] })),
    desk.auth.userInfo().catch(orElse({ certLevel: '' })),
  ]);
  // `Promise.all` keeps the order of `LEVEL_CARDS` however the replies arrive, so the index pairs
  // each level with its own status.
  return {
    statusMap: Object.fromEntries(LEVEL_CARDS.map(({ level }, i) => [level, statuses[i]])),
    certRecords: records.filter(({ status }) => status === 1),
    userCert: certLevel || statuses.find((status) => status?.userCertLevel)?.userCertLevel || '',
    error,
    isLoginRefused,
  };
}
