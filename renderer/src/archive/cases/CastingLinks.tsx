import { PageLink } from '../../app';
import type { CaseType } from './caseRows';

/** Where the cases of this kind come from, for a list that has none. */
export const CastingLinks = ({ type }: { type: CaseType }) => (
  <div className="empty-ways">
    {type !== 'qimen' && <PageLink page="liuyao">去六爻起卦</PageLink>}
    {type !== 'liuyao' && <PageLink page="qimen">去奇门起局</PageLink>}
  </div>
);
