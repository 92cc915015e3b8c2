import type { Preferences } from '../../platform/preferences';
import { readDateText, writeDateText } from '../texts/dateText';
import type { Settings } from './appSettings';
import { attempt, Queue } from './storing';

export type Prompt = 'survey' | 'premium' | 'simCard' | 'lowBattery' | 'newCabinet' | 'appUpdate';

export interface PromptAccount {
  isDemo: boolean;
  hasPaidTariff: boolean;
}

interface Rule {
  /** The setting with the date before which the prompt isn't shown. */
  dateSetting: 'surveyDate' | 'premiumOfferDate' | 'simCardOfferDate' | 'lowBatteryDate' | 'newCabinetOfferDate';
  /** Without a stored date, the prompt first waits fewer days than this, or is due at once. */
  firstWithin?: number;
  /** The prompt then waits this many days, and up to `spread` more. */
  pause: number;
  spread?: number;
  extraSeconds: number;
  isOffer?: boolean;
  /** Developers see it every time. */
  isDueInDebug?: boolean;
}

const rules: Record<Exclude<Prompt, 'appUpdate'>, Rule> = {
  survey: { dateSetting: 'surveyDate', firstWithin: 30, pause: 30, spread: 15, extraSeconds: 15 },
  premium: { dateSetting: 'premiumOfferDate', firstWithin: 2, pause: 20, spread: 10, extraSeconds: 15, isOffer: true },
  simCard: {
    dateSetting: 'simCardOfferDate',
    firstWithin: 2,
    pause: 20,
    spread: 10,
    extraSeconds: 15,
    isOffer: true,
    isDueInDebug: true,
  },
  lowBattery: { dateSetting: 'lowBatteryDate', pause: 14, extraSeconds: 10, isDueInDebug: true },
  newCabinet: { dateSetting: 'newCabinetOfferDate', pause: 1, extraSeconds: 0, isOffer: true },
};

const dayMs = 24 * 60 * 60 * 1000;
const lastUpdateKey = 'app_update_prompt_at';

const fromNow = (days: number, seconds = 0) => new Date(Date.now() + days * dayMs + seconds * 1000);
const randomBelow = (days: number) => Math.floor(Math.random() * days);

/** Whether a survey, an offer or a notice may be shown again. */
export class Prompts {
  private readonly claimQueue = new Queue();
  private readonly shownNames = new Set<string>();
  private readonly showQueue = new Queue();

  constructor(
    private readonly settings: Settings,
    private readonly preferences: Preferences,
  ) {}

  async isDue(prompt: Prompt, account?: PromptAccount): Promise<boolean> {
    if (prompt === 'appUpdate') return this.isUpdateDue();
    await this.settings.load();
    const { dateSetting, firstWithin, extraSeconds, isOffer, isDueInDebug } = rules[prompt];
    const { [dateSetting]: date, moveUrl, debugEnabled } = this.settings.current;
    if (isOffer && account?.isDemo) return false;
    if (prompt === 'newCabinet' && moveUrl === undefined) return false;
    if (!date && firstWithin !== undefined) {
      void this.settings.change({ [dateSetting]: fromNow(randomBelow(firstWithin), extraSeconds) });
      return false;
    }
    if (prompt === 'premium' && account?.hasPaidTariff) return false;
    return !date || new Date() > date || (isDueInDebug === true && debugEnabled);
  }

  /** Whether the prompt is due. Also postpones it, so that only one of two callers shows it. */
  claim(prompt: Prompt, account?: PromptAccount): Promise<boolean> {
    return this.claimQueue.run(async () => {
      const isDue = await this.isDue(prompt, account);
      if (isDue) await this.saveNextDate(prompt);
      return isDue;
    });
  }

  /** Shows prompts that open by themselves one after another. */
  showInTurn(show: () => Promise<void>): Promise<void> {
    return this.showQueue.run(show);
  }

  /** For messages shown once a run: true at the first call. */
  claimOnce(name: string): boolean {
    if (this.shownNames.has(name)) return false;
    this.shownNames.add(name);
    return true;
  }

  postpone(prompt: Prompt): void {
    void this.saveNextDate(prompt);
  }

  private async saveNextDate(prompt: Prompt): Promise<void> {
    if (prompt === 'appUpdate') {
      const now = writeDateText(new Date());
      await attempt('update prompt save failed: ', () => this.preferences.write(lastUpdateKey, now));
    } else {
      const { dateSetting, pause, spread = 0, extraSeconds } = rules[prompt];
      await this.settings.change({ [dateSetting]: fromNow(pause + randomBelow(spread), extraSeconds) });
    }
  }

  /** Once a day, counted from the stored last time. */
  private async isUpdateDue(): Promise<boolean> {
    const text = await attempt('update prompt load failed: ', () => this.preferences.readText(lastUpdateKey));
    const lastShown = text === undefined ? undefined : readDateText(text);
    return !lastShown || Date.now() >= lastShown.getTime() + dayMs;
  }
}
