import { type Sessions, useSessions } from '../view/useSessions';

const MOST = 30;

/** The latest stored reports of these scenes. */
export const useStoredReports = (scene: string): Sessions => useSessions(MOST, scene);
