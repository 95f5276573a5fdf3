import type { LocalUser, ResearcherProfile } from '@vondrel/bridge';
import { PageLink } from '../../app';
import { ResearcherTags } from '../../community/ResearcherTags';
import { Card } from '../../ui/Card';
import { EmptyState } from '../../ui/EmptyState';
import { PersonIcon } from '../../ui/icons';
import type { Loading } from '../../ui/useLoading';
import { WhenLoaded } from '../../ui/WhenLoaded';
import { AssetsLink } from './AssetsLink';
import { formatNum } from './format';

interface HomeSectionProps {
  profile: Loading<ResearcherProfile | null>;
  user: Pick<LocalUser, 'phone' | 'uid' | 'nickname'>;
}

/** The account, and what the user has done on the square. */
export function HomeSection({ profile, user }: HomeSectionProps) {
  return (
    <>
      <Card title="账号信息">
        <dl className="profile-facts">
          <div>
            <dt>昵称</dt>
            <dd translate="no">{user.nickname}</dd>
          </div>
          <div>
            <dt>手机号</dt>
            <dd>{user.phone || '--'}</dd>
          </div>
          <div>
            <dt>用户 ID</dt>
            <dd className="selectable">{user.uid || '--'}</dd>
          </div>
        </dl>
      </Card>
      <AssetsLink />
      <WhenLoaded from={profile} failed="研习档案获取失败：">
        {(value) => (value ? <Researcher profile={value} /> : <NoProfile />)}
      </WhenLoaded>
    </>
  );
}

const NoProfile = () => (
  <Card>
    <EmptyState
      text={
        <span className="profile-none">
          <PersonIcon />
          <b>尚未开通研习主页</b>
          在研习广场参与回应后，将自动生成你的个人主页与认证档案
        </span>
      }
    >
      <PageLink page="plaza">去研习广场</PageLink>
    </EmptyState>
  </Card>
);

function Researcher({ profile }: { profile: ResearcherProfile }) {
  const { responseCount = 0, approvalRate = 0, totalTip = 0, certNo, certDate } = profile;
  const { studyFields, abilityTags } = profile;
  const figures = {
    回应数: formatNum(responseCount),
    好评率: `${approvalRate}%`,
    // A hundred coins are one yuan.
    累计感谢: formatNum(Math.max(0, Math.round(totalTip / 100))),
  };
  return (
    <>
      <Card>
        <dl className="profile-figures">
          {Object.entries(figures).map(([label, figure]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{figure}</dd>
            </div>
          ))}
        </dl>
      </Card>
      {certNo && (
        <Card title="认证信息">
          <p className="profile-cert">
            <span className="badge badge-brand">证书号</span>
            <span className="selectable">{certNo}</span>
            {certDate && <span className="hint">{certDate}获证</span>}
          </p>
        </Card>
      )}
      <ResearcherTags {...profile} />
      {!certNo && !studyFields && !abilityTags && (
        <Card>暂无更多研习资料，去广场参与回应积累吧</Card>
      )}
    </>
  );
}
