import { icon } from '../../ui/icons';

/** Marks an entry that has a remark. */
export const PinIcon = icon(<path d="M6 2.5h4l-.5 4 2 2.3v1.4h-7V8.8l2-2.3-.5-4ZM8 10.2v3.6" />);
