/*
 * Loads a researcher's public profile by id and shows it with figures and tags. WhenLoaded hands
 * the result to Researcher, or to an empty state if there is no such profile. The button for
 * reporting sits in the page's head and doesn't wait for the profile, since the report needs only
 * the userId.
 */
import type { ResearcherProfile } from '@vondrel/bridge';
import { useState } from 'react';
import { useApp, useOnline } from '../../app';
import { ReportModal } from '../../community/dialogs/ReportModal';
import { canReportUser } from '../../community/model/status';
import { ResearcherTags } from '../../community/ResearcherTags';
import { Avatar } from '../../ui/Avatar';
import { Card } from '../../ui/Card';
import { EmptyState } from '../../ui/EmptyState';
import { Page } from '../../ui/Page';
import { WhenLoaded } from '../../ui/WhenLoaded';
import { BackToSquare } from './BackToSquare';

interface ResearcherProfilePageProps {
  userId: string;
  onBack: () => void;
}

/** The public profile of a researcher. */
export function ResearcherProfilePage({ userId, onBack }: ResearcherProfilePageProps) {
  // Undefined while signed out. canReportUser gets it together with the shown id and decides
  // whether the report button appears.
  const uid = useApp((app) => app.user?.uid);
  // The id is a dependency, so another researcher is loaded even if the page stays mounted.
  const profile = useOnline(() => desk.profile.researcher(userId), [userId]);
  const [isReporting, setIsReporting] = useState(false);
  return (
    <Page
      title="研习者主页"
      layout="column"
      lead={<BackToSquare label="研习者榜" onClick={onBack} />}
      tools={
        canReportUser(uid, userId) && (
          <button
            type="button"
            className="btn btn-bare"
            title="举报该用户"
            onClick={() => setIsReporting(true)}
          >
            举报
          </button>
        )
      }
    >
      <WhenLoaded from={profile}>
        {(found) =>
          found ? <Researcher profile={found} /> : <EmptyState text="没有找到这位研习者的主页" />
        }
      </WhenLoaded>
      {isReporting && (
        <ReportModal
          targetType="USER"
          targetId={userId}
          title="举报该用户"
          onClose={() => setIsReporting(false)}
        />
      )}
    </Page>
  );
}

function Researcher({ profile }: { profile: ResearcherProfile }) {
  // The certificate's date is shown only along with its number; a date alone is ignored. Without a
  // nickname the avatar falls back to 研, while the name stays blank.
  const { nickname = '', avatarUrl, levelDisplay, certNo, certDate, totalTip = 0 } = profile;
  // The keys are the visible labels, and the figures appear in the order written here.
  // approvalRate is taken as a percentage already, so 85 shows as "85%". A totalTip of 1250 coins
  // gives 12.5 and is rounded to 13, and a negative total shows as 0.
  const figures = {
    回应数: profile.responseCount ?? 0,
    好评率: `${profile.approvalRate ?? 0}%`,
    // A hundred coins are one yuan.
    '累计感谢（元）': Math.max(0, Math.round(totalTip / 100)),
  };
  return (
    <div className="researcher">
      <Card className="researcher-hero">
        <Avatar name={nickname || '研'} url={avatarUrl} />
        <div>
          <p className="researcher-name">
            <b translate="no">{nickname}</b>
            {levelDisplay && <span className="badge badge-brand">{levelDisplay}</span>}
          </p>
          {certNo && (
            <p className="hint researcher-cert selectable">
              证书号：{certNo}
              {certDate && `  |  ${certDate}获证`}
            </p>
          )}
        </div>
      </Card>
      <Card>
        <dl className="researcher-figures">
          {Object.entries(figures).map(([label, figure]) => (
            <div key={label}>
              <dd>{figure}</dd>
              <dt>{label}</dt>
            </div>
          ))}
        </dl>
      </Card>
      <ResearcherTags {...profile} />
      <p className="hint">* 研习者回答不代表Vond平台立场，请理性参考</p>
    </div>
  );
}
