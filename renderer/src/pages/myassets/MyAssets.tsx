import { useActions, useApp } from '../../app';
import { Page } from '../../ui/Page';
import { CustomSkills } from './CustomSkills';
import { MaterialSync } from './MaterialSync';
import { OwnedAssets } from './OwnedAssets';
import './myassets.css';

/** The user's books, entry packs and skills, and the skills of their own making. */
export function MyAssets() {
  const back = useApp((app) => app.myAssetsBack);
  const { setPage } = useActions();
  return (
    <Page
      title="我的资产"
      layout="wide"
      back={{
        label: back === 'profile' ? '个人中心' : '资源市场',
        onClick: () => setPage(back),
      }}
      tools={<MaterialSync />}
    >
      <div className="own-page">
        <OwnedAssets />
        <CustomSkills />
      </div>
    </Page>
  );
}
