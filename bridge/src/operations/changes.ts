import { event } from '../declare';
import type { ArchiveChange } from '../records/changes';

export const changes = {
  /** Every window hears it and reads again what it shows. */
  onChanged: event<ArchiveChange>(),
};
