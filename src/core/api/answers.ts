import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import {
  apiErrorCode,
  classifyAnswer,
  FormatFailure,
  GatewayFailure,
  httpStatusFailure,
  isFailedAnswer,
  isSuccessAnswer,
  ServerFailure,
} from './errors';
import type { Answer } from './transport';

/** Reads a JSON object from the new cabinet, or throws the failure that it reports. */
export function readJson(answer: Answer, anyContent = false): JsonMap {
  const text = readText(answer);
  if (anyContent && answer.status === 204) return { content: null };
  if (!text.trim()) return {};
  const content = decodeJson(text);
  if (anyContent && (content === null || Array.isArray(content))) return { content };
  if (!isJsonMap(content)) throw new FormatFailure('Expected a JSON object in response');
  if (apiErrorCode(content) || isFailedAnswer(content)) throw classifyAnswer(content);
  return content;
}

/** Reads any JSON object with a successful status, refusals included. */
export function readRaw({ status, bytes, requestId }: Answer): JsonMap {
  const text = textOf(bytes);
  if (!isSuccessStatus(status))
    throw new ServerFailure(httpStatusFailure(status, jsonMapIn(text) ?? {}, requestId).details);
  const content = text ? decodeJson(text) : { success: true };
  if (!isJsonMap(content)) throw new FormatFailure('Not a JSON object');
  return content;
}

/** For the old cabinet, where "success" decides, whatever the status. An answer without it succeeds by its status. */
export function readLegacy({ status, bytes }: Answer): JsonMap {
  const answer = jsonMapIn(textOf(bytes));
  const isAccepted = answer && isSuccessAnswer(answer) && (answer.success != null || isSuccessStatus(status));
  if (isAccepted) return answer;
  if (answer && (isFailedAnswer(answer) || answer.mail === true)) throw classifyAnswer(answer);
  if (status === 200) throw new FormatFailure('Expected a JSON object in response');
  throw new GatewayFailure({ message: `responce.statusCode: ${status}`, http_status: status });
}

/** Reads a file, with the name that the cloud gives it. A refusal can have a successful status. */
export function readBytes(answer: Answer): { bytes: Uint8Array<ArrayBuffer>; fileName?: string } {
  checkStatus(answer);
  const content = answer.headers.get('content-type')?.includes('json') && jsonMapIn(textOf(answer.bytes));
  if (content && (apiErrorCode(content) || !isSuccessAnswer(content))) throw classifyAnswer(content);
  return { bytes: answer.bytes, fileName: fileNameOf(answer.headers) };
}

function readText(answer: Answer): string {
  checkStatus(answer);
  return textOf(answer.bytes);
}

export const isSuccessStatus = (status: number) => status >= 200 && status <= 299;

function checkStatus({ status, bytes, requestId }: Answer) {
  if (!isSuccessStatus(status)) throw httpStatusFailure(status, jsonMapIn(textOf(bytes)), requestId);
}

export function textOf(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}

export function decodeJson(text: string): Json {
  try {
    return parseCloudJson(text);
  } catch (error) {
    throw new FormatFailure('The answer is no JSON', { cause: error });
  }
}

function jsonMapIn(text: string): JsonMap | undefined {
  try {
    const content = parseCloudJson(text);
    // The old cabinet may send a refusal as JSON within a JSON string.
    if (typeof content === 'string') return jsonMapIn(content);
    return isJsonMap(content) ? content : undefined;
  } catch {
    return undefined;
  }
}

function fileNameOf(headers: Headers): string | undefined {
  const disposition = headers.get('content-disposition') ?? '';
  const encodedName = /filename\*=(?:UTF-8'[^']*')([^;]+)/i.exec(disposition)?.[1];
  const plainName = /filename="?([^";]+)/i.exec(disposition)?.[1];
  const name = decodedName((encodedName ?? plainName ?? '').trim());
  return name.split(/[\\/]/).pop() || undefined;
}

/** Some servers percent-encode the plain form too. */
function decodedName(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
