import type { OldCabinetClient } from '../../api/oldCabinet';
import type { Json } from '../../json/json';

/** The consumption that a meter has counted in the last `minutes`, and its cost. */
export async function fetchExpenses(
  oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
  meterId: number,
  minutes: number,
): Promise<{ used?: number; cost?: number }> {
  const params = { object_id: meterId, period: minutes };
  const path = 'v1/task/counter_expenses';
  const response = await oldCabinet.legacyRequest(path, { params, version: 1, quiet: true });
  return { used: numberFrom(response.period_expense), cost: numberFrom(response.period_price) };
}

/** The cloud sends some numbers as strings. */
function numberFrom(value: Json | undefined): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}
