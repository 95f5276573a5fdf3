import { event } from '../declare';
import type { ArchiveChange } from '../records/changes';

export const changes = {
  /** Sent to every window, which then reads again what it shows. */
  onChanged: event<ArchiveChange>(),
};
