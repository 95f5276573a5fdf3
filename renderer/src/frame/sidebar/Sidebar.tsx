/*
 * Renders the navigation, either wide with groups that unfold in place or as a narrow rail whose
 * groups open in a flyout. The entries are derived from the settings on each render. A click goes
 * to `press`, which folds a group or hands the targets of a plain entry to `open`. Targets picked
 * from an unfolded group or the flyout reach the same `open`, so the login check and the restart
 * of a page hold for each of these ways.
 */
import { type MouseEvent, useState } from 'react';
import { type PageKey, useActions, useApp } from '../../app';
import { readSetting, storedFlag } from '../../settings/table';
import { ChevronDown, ChevronLeft, ChevronRight } from '../../ui/icons';
import { Flyout } from './Flyout';
import { Logo } from './Logo';
import { type Entry, type Group, navigation, type Target, tooltipOf } from './navigation';
import { Targets } from './Targets';
import { UserCard } from './UserCard';
import { useRail } from './useRail';
import { useUnreadCount } from './useUnreadCount';
import './Sidebar.css';

interface SidebarProps {
  onOpenAbout: () => void;
  /** Mounts the open page again, so that it starts from the beginning. */
  onBeginAnew: () => void;
}

/**
 * On these pages, a topic or the user's own list replaces the start view. Pressing the entry again
 * goes back to it.
 */
const OPENS_IN_PLACE: readonly PageKey[] = ['plaza', 'message'];

export function Sidebar({ onOpenAbout, onBeginAnew }: SidebarProps) {
  const settings = useApp((app) => app.settings);
  const page = useApp((app) => app.page);
  const shushu = useApp((app) => app.shushu);
  const isSignedIn = useApp((app) => app.user !== null);
  const { setPage, switchShushuTab, setSettingValue, setPendingCommunityPage, setShowLogin } =
    useActions();
  const unread = useUnreadCount();
  const [rail, setRail] = useRail();
  // Kept in the component only, so this group is unfolded again after a new mount, unlike the
  // other two, whose state is in the settings.
  const [paipanOpen, setPaipanOpen] = useState(true);
  // Holds the group and not the entry itself, because the entries are built anew on each render.
  const [flyout, setFlyout] = useState<{ group: Group; top: number } | null>(null);

  const entries = navigation(settings);
  // Looked up in the current entries: if a change of settings removes the group, the flyout
  // disappears with it.
  const shown = flyout && entries.find(({ group }) => group === flyout.group);
  // A target without `shushu` matches by page alone. With one, both must match, so on the page
  // `chart` with `char8` active, a `chart` target for `ziwei` isn't current.
  const isCurrent = (target: Target) =>
    target.page === page && (target.shushu === undefined || target.shushu === shushu);
  const open = (target: Target) => {
    setFlyout(null);
    // Messages need a login. The wanted page is noted and the current page stays open; if the
    // login dialog is closed without a login, its host clears the note.
    if (target.page === 'message' && !isSignedIn) {
      setPendingCommunityPage('message');
      setShowLogin(true);
      return;
    }
    // Setting the same page again wouldn't bring back its start view, so the page is mounted anew.
    // `page` is still the page before this click.
    if (target.page === page && OPENS_IN_PLACE.includes(page)) onBeginAnew();
    if (target.shushu) switchShushuTab(target.shushu);
    setPage(target.page);
  };
  // Counts only for the wide sidebar. The rail ignores these values but leaves them as they are,
  // so the same groups are unfolded when it widens.
  const unfolded: Record<Group, boolean> = {
    paipan: paipanOpen,
    study: readSetting(settings, 'app.studyOpen'),
    community: readSetting(settings, 'app.communityOpen'),
  };
  const press = ({ group, targets }: Entry, { currentTarget }: MouseEvent) => {
    // An entry without a group opens its target directly. In the rail, a group opens its flyout at
    // the entry's distance from the top of the viewport. In the wide sidebar it toggles: `study`,
    // for instance, writes the opposite of its present state to `app.studyOpen`.
    if (!group) targets.forEach(open);
    else if (rail) setFlyout({ group, top: currentTarget.getBoundingClientRect().top });
    else if (group === 'paipan') setPaipanOpen(!paipanOpen);
    else setSettingValue(`app.${group}Open`, storedFlag(!unfolded[group]));
  };
  const foldLabel = rail ? '展开菜单' : '收起菜单';

  return (
    <nav className={rail ? 'sidebar sidebar-rail' : 'sidebar'} aria-label="导航">
      <Logo />
      <div className="sidebar-entries">
        {entries.map((entry) => {
          const { title, icon, targets, group } = entry;
          // Stays undefined for an entry without a group, so `aria-expanded` is left out there. In
          // the rail it tells whether the flyout belongs to this entry.
          const isOpen = group && (rail ? flyout?.group === group : unfolded[group]);
          // In the wide sidebar a group entry isn't marked as current, since its targets can show
          // that themselves. In the rail they are hidden, so the entry carries the mark for them,
          // and a tooltip replaces the label.
          return (
            <div key={title}>
              <button
                type="button"
                className="sidebar-entry"
                aria-current={(rail || !group) && targets.some(isCurrent) ? 'page' : undefined}
                aria-expanded={isOpen}
                title={rail ? tooltipOf(entry) : undefined}
                onClick={(event) => press(entry, event)}
              >
                <span className="sidebar-icon" style={{ maskImage: `url(icons/${icon})` }} />
                {!rail && <span className="sidebar-label">{title}</span>}
                {!rail && group && (
                  <span className="sidebar-arrow">
                    <ChevronDown />
                  </span>
                )}
              </button>
              {!rail && isOpen && (
                <Targets targets={targets} isCurrent={isCurrent} onPick={open} unread={unread} />
              )}
            </div>
          );
        })}
        <button
          type="button"
          className="sidebar-entry"
          title={rail ? '关于' : undefined}
          onClick={onOpenAbout}
        >
          <span className="sidebar-icon" style={{ maskImage: 'url(icons/about-icon.png)' }} />
          {!rail && <span className="sidebar-label">关于</span>}
        </button>
      </div>
      <UserCard />
      <button
        type="button"
        className="sidebar-fold"
        title={foldLabel}
        aria-label={foldLabel}
        onClick={() => {
          // The flyout is rendered whenever its group is set, without a look at `rail`, so it
          // would stay open beside the widened sidebar if it weren't cleared here.
          setFlyout(null);
          setRail(!rail);
        }}
      >
        {rail ? <ChevronRight /> : <ChevronLeft />}
      </button>
      {shown && (
        <Flyout
          title={shown.title}
          top={flyout.top}
          targets={shown.targets}
          isCurrent={isCurrent}
          onPick={open}
          unread={unread}
          onClose={() => setFlyout(null)}
        />
      )}
    </nav>
  );
}
