import type { Routes } from '../http/routes';
import { isoTime } from '../isoTime';
import type { World } from '../world';

const day = 86_400_000;

export function interestRoutes(routes: Routes, { clock }: World): void {
  const today = Math.floor(clock.now() / day) * day;

  routes.user('GET', '/api/data/v1/me/reports/interest_calculation', ({ client, reply }) => {
    if (!client.interest) return reply.code(204).send();
    return {
      current_tier: 2,
      current_cycle: 1,
      total_interest_paid: '42.10',
      cycle_start_date: isoTime(today - 15 * day),
      trading_volume: '3.5',
      total_funds: '2500.00',
      accumulated_interest: '6.75',
      last_withdrawal: isoTime(today + 15 * day),
    };
  });
}
