import { errMsg, type ResearcherProfile } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useApp } from '../../app';
import { ReportModal } from '../../community/dialogs/ReportModal';
import { canReportUser } from '../../community/model/status';
import { ResearcherTags } from '../../community/ResearcherTags';
import { Avatar } from '../../ui/Avatar';
import { Card } from '../../ui/Card';
import { FailedState, LoadingState } from '../../ui/EmptyState';
import { Page } from '../../ui/Page';
import { BackToSquare } from './BackToSquare';

interface ResearcherProfilePageProps {
  userId: string;
  onBack: () => void;
}

/** The public profile of a researcher. */
export function ResearcherProfilePage({ userId, onBack }: ResearcherProfilePageProps) {
  const uid = useApp((app) => app.user?.uid);
  const { profile, error, loading, reload } = useResearcher(userId);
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
      {loading && <LoadingState />}
      {error && <FailedState text={error} onRetry={reload} />}
      {profile && !error && <Researcher profile={profile} />}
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

function useResearcher(userId: string) {
  const [run, setRun] = useState(0);
  const asked = `${userId}:${run}`;
  const [state, setState] = useState({
    asked: '',
    profile: null as ResearcherProfile | null,
    error: '',
  });
  useEffect(() => {
    let isCurrent = true;
    desk.profile.researcher(userId).then(
      (profile) => isCurrent && setState({ asked, profile, error: '' }),
      (failure) => isCurrent && setState({ asked, profile: null, error: errMsg(failure) }),
    );
    return () => {
      isCurrent = false;
    };
  }, [userId, asked]);
  const loading = state.asked !== asked;
  return {
    loading,
    profile: loading ? null : state.profile,
    error: loading ? '' : state.error,
    reload: () => setRun(run + 1),
  };
}

function Researcher({ profile }: { profile: ResearcherProfile }) {
  const { nickname = '', avatarUrl, levelDisplay, certNo, certDate, totalTip = 0 } = profile;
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
