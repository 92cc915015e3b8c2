import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { withContentPolicy } from './contentPolicy';

test('the page runs only the app’s script files and its own inline scripts', () => {
  const html = withContentPolicy('<head><meta charset="utf-8" /><script>begin()</script></head>');
  const ownHash = createHash('sha256').update('begin()').digest('base64');
  const policy = /<meta charset="utf-8" \/>\s*<meta http-equiv="Content-Security-Policy" content="([^"]*)"/.exec(html);
  const rules = policy![1]!.split('; ');
  expect(rules).toContain("default-src 'none'");
  expect(rules.filter((rule) => rule.startsWith('script-src'))).toEqual([
    `script-src 'self' 'wasm-unsafe-eval' 'sha256-${ownHash}'`,
  ]);
});
