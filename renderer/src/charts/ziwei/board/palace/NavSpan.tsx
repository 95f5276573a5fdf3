import { createContext, type ReactNode, useContext } from 'react';

/** True while study is on, because a tooltip would cover the study pop-up. */
export const NavTitleSuppressed = createContext(false);

export interface NavActions {
  age?: () => void;
  year?: () => void;
  benmingName?: () => void;
  daxianName?: () => void;
}

interface NavSpanProps {
  onClick?: () => void;
  className?: string;
  title?: string;
  children?: ReactNode;
}

/** A text of a palace that leads to another time layer, or a plain one without `onClick`. */
export function NavSpan({ onClick, className = '', title, children }: NavSpanProps) {
  const quiet = useContext(NavTitleSuppressed);
  if (!onClick) return <span className={className}>{children}</span>;
  return (
    <span
      className={`${className} mp-hot`}
      title={quiet ? undefined : title}
      onClick={(event) => {
        // Otherwise the click would also select the palace underneath.
        event.stopPropagation();
        onClick();
      }}
    >
      {children}
    </span>
  );
}
