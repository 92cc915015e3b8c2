import type { Preferences } from '../../platform/preferences';
import { attempt } from './storing';

const hiddenLinesKey = (objectId: number) => `qelvo_chart_hidden_lines_${objectId}`;

/** The user's choices on charts. No method ever rejects. */
export class ChartChoices {
  constructor(private readonly preferences: Preferences) {}

  /** Undefined if the user has never chosen; the chart's own rule applies then. */
  async hiddenLines(objectId: number): Promise<Set<number> | undefined> {
    const texts = await attempt('chart hidden lines load failed: ', () =>
      this.preferences.readTexts(hiddenLinesKey(objectId)),
    );
    return texts && new Set(texts.filter((text) => /^-?\d+$/.test(text)).map(Number));
  }

  async hideLines(objectId: number, lines: Set<number>): Promise<void> {
    const texts = [...lines].sort((a, b) => a - b).map(String);
    await attempt('chart hidden lines save failed: ', () => this.preferences.write(hiddenLinesKey(objectId), texts));
  }
}
