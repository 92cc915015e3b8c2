import { isJsonMap } from '../core/json/json';
import { useApp } from '../ui/appContext';
import type { CloudRequest } from './kinds/kind';

/** Sends requests to the new cabinet, or to `standIn` in galleries and tests. */
export function useRequest(standIn: CloudRequest | undefined): CloudRequest {
  const { newCabinet } = useApp();
  return async (path, method, params) => {
    const answer = await (standIn ?? newCabinet.v3Call.bind(newCabinet))(path, method, params);
    return isJsonMap(answer.content) ? answer.content : answer;
  };
}
