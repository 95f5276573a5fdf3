import { event, request } from '../declare';
import type { ArchiveChange, ArchiveSubject } from '../records/changes';

export const changes = {
  /** Sent to every window, which then reads again what it shows. */
  onChanged: event<ArchiveChange>(),
  /** A text that stays the same until the subject changes. */
  revisionOf: request<[subject: ArchiveSubject], string>(),
};
