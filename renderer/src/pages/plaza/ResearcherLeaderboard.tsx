/*
 * Shows the ranked researchers as a growing list. Each row has two buttons side by side, one that
 * opens the profile and one that invites the researcher to a topic; both hand the whole row to the
 * parent, which does the rest. Ranks come from the service and aren't worked out here.
 */
import type { ResearcherProfile } from '@vondrel/bridge';
import { usePagination } from '../../app';
import { GrowingList } from '../../community/GrowingList';
import { Avatar } from '../../ui/Avatar';
import { Page } from '../../ui/Page';
import { BackToSquare } from './BackToSquare';

interface ResearcherLeaderboardProps {
  onBack: () => void;
  onView: (row: ResearcherProfile) => void;
  onInvite: (row: ResearcherProfile) => void;
}

/** The researchers, in the order of the service. */
export function ResearcherLeaderboard({ onBack, onView, onInvite }: ResearcherLeaderboardProps) {
  // Passes the paging arguments on unchanged. Nothing filters the list, so there are no
  // dependencies, and userId becomes a string to serve as the key.
  const rows = usePagination(
    (...part) => desk.community.leaderboard(...part),
    [],
    ({ userId }) => String(userId),
  );
  // With a total of 37 the note ends in "共 37 位". At 0, the count is left out.
  const { total } = rows;
  return (
    <Page
      title="研习者排行榜"
      layout="fixed"
      lead={<BackToSquare label="研习广场" onClick={onBack} />}
      note={`按好评率与研习等级排序${total > 0 ? ` · 共 ${total} 位` : ''}`}
    >
      <GrowingList rows={rows} className="plaza-rows" empty="暂无研习者数据" end="已展示全部研习者">
        {rows.list.map((row) => (
          <article key={row.userId} className="rank-row">
            <button type="button" onClick={() => onView(row)}>
              <b className="rank-place" data-place={row.rank}>
                {row.rank}
              </b>
              <Avatar name={row.nickname || '研'} url={row.avatarUrl} />
              <span className="rank-who">
                <b translate={row.nickname ? 'no' : undefined}>{row.nickname || '研习者'}</b>
                <LevelChip level={row.levelCode} text={row.levelName || row.levelCode} />
                <small>{row.joinDate} 入驻</small>
              </span>
            </button>
            <button type="button" className="btn btn-bare" onClick={() => onInvite(row)}>
              邀请话题
            </button>
          </article>
        ))}
      </GrowingList>
    </Page>
  );
}

/** All levels have the brand's colour, except L3. */
const LEVEL_CLS: Readonly<Record<string, string>> = {
  L4: 'badge badge-brand',
  L3: 'badge',
  L2: 'badge badge-brand',
  L1: 'badge badge-brand',
};

/**
 * The caller passes the level's name, or its code if there is no name, so the chip is missing only
 * if both are. A level that isn't in LEVEL_CLS gets the plain badge, like L3.
 */
const LevelChip = ({ level = '', text = '' }: { level?: string; text?: string }) =>
  text && <span className={LEVEL_CLS[level] ?? 'badge'}>{text}</span>;
