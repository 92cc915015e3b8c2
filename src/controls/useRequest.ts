import { isJsonMap } from '../core/json/json';
import { useApp } from '../ui/appContext';
import type { CloudRequest } from './kinds/kind';

/** Asks the cloud, or whoever stands in for it. */
export function useRequest(standIn: CloudRequest | undefined): CloudRequest {
  const { newCabinet } = useApp();
  return async (path, method, params) => {
    const answer = await (standIn ?? newCabinet.v3Call.bind(newCabinet))(path, method, params);
    return isJsonMap(answer.content) ? answer.content : answer;
  };
}
