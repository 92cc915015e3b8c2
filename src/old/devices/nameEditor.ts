import { Commands } from '../../core/api/old/commands';
import type { App } from '../../core/app';
import type { Bound } from '../../core/bound';
import { isKind } from '../../core/model/old/kinds';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { renameRecord } from '../../core/objects/old/renameRecord';
import { localBound } from '../../ui/fields/localBound';

interface EditedName {
  channel: ObjectHolder;
  sentName: string;
  typedName: Bound<string> & { readonly value: string };
}

/** Edits the names of an object's channels. New ones are sent when the user leaves the page or the app. */
export class NameEditor {
  /** Empty for an object without a name of its own. */
  readonly names: readonly EditedName[];
  private isRemoved = false;
  private stopListening = () => {};

  constructor(
    holder: ObjectHolder,
    private readonly app: Pick<App, 'oldCabinet' | 'foreground'>,
    private readonly isCovered: () => boolean,
  ) {
    const hasName = !isKind(holder.record, 'keyFob') && !isKind(holder.record, 'touchKey');
    const channels = hasName ? holder.channels : [];
    this.names = channels.map((channel) => ({ channel, sentName: channel.name, typedName: localBound(channel.name) }));
  }

  open(): void {
    // Half a name does no harm, as the rest follows, while an unsent one is lost if the phone kills the app.
    this.stopListening = this.app.foreground.beforePause(() => this.save(false));
  }

  close(): void {
    this.stopListening();
    this.save(!this.isCovered());
  }

  /** Drops unsent names, since the object has been removed. */
  discard(): void {
    this.isRemoved = true;
  }

  private save(isLeft: boolean) {
    if (this.isRemoved) return;
    for (const name of this.names) {
      const { channel, sentName, typedName } = name;
      const { value } = typedName;
      // An empty name is sent only when the user goes back: otherwise, he may be about to type a new one.
      if (value === sentName || (!value && !isLeft)) continue;
      name.sentName = value;
      void renameRecord(new Commands(this.app.oldCabinet), channel, value).then((isTaken) => {
        // The field still holds a name that was refused in the background: it is sent again when the page closes.
        if (!isTaken && name.sentName === value) name.sentName = sentName;
      });
    }
  }
}
