import { createHash } from 'node:crypto';

const sha256 = (text: string) => createHash('sha256').update(text).digest('base64');

/**
 * Keeps injected scripts from running. The policy stands below the start of the head, where the native shells of older
 * phones insert a script of their own.
 */
export function withContentPolicy(html: string): string {
  const inlineHashes = Array.from(
    html.matchAll(/<script>(.*?)<\/script>/gs),
    ([, text = '']) => `'sha256-${sha256(text)}'`,
  );
  const policy = [
    "default-src 'none'",
    ["script-src 'self' 'wasm-unsafe-eval'", ...inlineHashes].join(' '),
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self' data:",
    "img-src 'self' * data: blob:",
    "media-src 'self' * blob:",
    "connect-src 'self' * data: blob:",
    "worker-src 'self' blob:",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
  const charset = '<meta charset="utf-8" />';
  return html.replace(charset, `${charset}\n    <meta http-equiv="Content-Security-Policy" content="${policy}" />`);
}
