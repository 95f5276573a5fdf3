import { createContext, type ReactNode, useContext } from 'react';

/** True while the board is studied: a tooltip would cover the study pop-up. */
export const NavTitleSuppressed = createContext(false);

export interface NavActions {
  age?: () => void;
  year?: () => void;
  benmingName?: () => void;
  daxianName?: () => void;
}

interface NavSpanProps {
  hot: boolean;
  onClick?: () => void;
  className?: string;
  title?: string;
  children?: ReactNode;
}

/** A text of a palace that leads to another time layer while it is hot, and is plain otherwise. */
export function NavSpan({ hot, onClick, className = '', title, children }: NavSpanProps) {
  const quiet = useContext(NavTitleSuppressed);
  if (!hot || !onClick) return <span className={className}>{children}</span>;
  return (
    <span
      className={`${className} mp-hot`}
      title={quiet ? undefined : title}
      onClick={(event) => {
        // The palace underneath is neither selected nor flown from.
        event.stopPropagation();
        onClick();
      }}
    >
      {children}
    </span>
  );
}
