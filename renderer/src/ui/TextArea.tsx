import { type ComponentProps, useImperativeHandle, useLayoutEffect, useRef } from 'react';

/**
 * A field for longer text, in which undo takes back whole stretches of typing. The cursor starts
 * behind the existing text, so that the user continues it.
 */
export function TextArea({ ref, ...props }: ComponentProps<'textarea'> & { value: string }) {
  const field = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => field.current!, []);
  useLayoutEffect(() => {
    const element = field.current!;
    // React also writes the value into the default text, and each change of that one makes the
    // browser begin a new undo step. So React gets a property to write into that does nothing.
    Object.defineProperty(element, 'defaultValue', { writable: true });
    element.setSelectionRange(element.value.length, element.value.length);
  }, []);
  // oxlint-disable-next-line react/forbid-elements -- the only bare one
  return <textarea {...props} ref={field} />;
}
