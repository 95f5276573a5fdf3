import { useActions } from '../../app';
import { ChevronRight } from '../../ui/icons';

/** Opens the user's books and skills, with a way back to this page. */
export function AssetsLink() {
  const { setMyAssetsBack, setPage } = useActions();
  return (
    <button
      type="button"
      className="card profile-assets"
      onClick={() => {
        setMyAssetsBack('profile');
        setPage('myassets');
      }}
    >
      <span>
        <b>我的资产</b>
        <small>我的书籍、词条与技能</small>
      </span>
      <ChevronRight />
    </button>
  );
}
