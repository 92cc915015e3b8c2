export interface StreamEvent {
  /** Undefined when the event carries none. */
  id: string | undefined;
  type: string;
  /** Every line of data ends with a line feed. */
  data: string;
}

const emptyEvent = (): StreamEvent => ({ id: undefined, type: '', data: '' });

/**
 * Parses the text of a stream into events. The browser's own parser hides empty events, and the unknown lines that the
 * cloud only sends if something is wrong.
 */
export class EventParser {
  private unfinishedLine = '';
  private isAfterReturn = false;
  private event = emptyEvent();

  constructor(
    private readonly onEvent: (event: StreamEvent) => void,
    private readonly onUnknownLine: (line: string) => void,
    private readonly onComment: () => void = () => {},
  ) {}

  /** Parses the next chunk, which can end anywhere. */
  feed(text: string): void {
    if (text === '') return;
    const lines = (this.isAfterReturn && text.startsWith('\n') ? text.slice(1) : text).split(/\r\n|\r|\n/);
    this.isAfterReturn = text.endsWith('\r');
    lines[0] = this.unfinishedLine + lines[0];
    this.unfinishedLine = lines.pop()!;
    for (const line of lines) this.parseLine(line);
  }

  private parseLine(line: string) {
    if (line === '') {
      const { event } = this;
      this.event = emptyEvent();
      return this.onEvent(event);
    }
    const colon = line.indexOf(':');
    if (colon === 0) return this.onComment();
    const name = colon < 0 ? line : line.slice(0, colon);
    const value = colon < 0 ? '' : line.slice(line[colon + 1] === ' ' ? colon + 2 : colon + 1);
    if (name === 'data') this.event.data += `${value}\n`;
    else if (name === 'event') this.event.type = value;
    else if (name === 'id') this.event.id = value;
    else if (name !== 'retry') this.onUnknownLine(line);
  }
}
