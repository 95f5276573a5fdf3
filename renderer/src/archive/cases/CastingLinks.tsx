import { PageLink } from '../../app';
import type { CaseType } from './caseRows';

/** Links to the pages where cases are cast, for an empty list. */
export const CastingLinks = ({ type }: { type: CaseType }) => (
  <div className="empty-ways">
    {type !== 'qimen' && <PageLink page="liuyao">去六爻起卦</PageLink>}
    {type !== 'liuyao' && <PageLink page="qimen">去奇门起局</PageLink>}
  </div>
);
