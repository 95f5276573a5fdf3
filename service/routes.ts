import type { Answer } from './subject';

interface Found {
  answer: Answer;
  /** The values of the `{name}` parts in the path. */
  members: Record<string, string>;
}

/** Finds the answer for a request by its method and path. */
export function routesOf(answers: readonly Answer[]) {
  const routes = answers.map((answer) => {
    const pattern = answer.route.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)');
    return { answer, pattern: new RegExp(`^${pattern}$`) };
  });
  return (method: string, path: string): Found | undefined => {
    for (const { answer, pattern } of routes) {
      const match = pattern.exec(`${method} ${path}`);
      if (!match) continue;
      const members = Object.entries(match.groups ?? {});
      return {
        answer,
        members: Object.fromEntries(
          members.map(([name, value]) => [name, decodeURIComponent(value)]),
        ),
      };
    }
    return undefined;
  };
}
