import { useActions } from '../../app';
import { ChevronRight } from '../../ui/icons';

/** The way to the user's books and skills, and from there back here. */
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
