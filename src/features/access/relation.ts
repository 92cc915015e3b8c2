import { makeAutoObservable, runInAction } from 'mobx';
import { tellFailure } from '../../controls/tellFailure';
import { StateFailure } from '../../core/api/errors';
import type { Hub } from '../../core/hub';
import { Loading } from '../../core/loading';
import type { Notices } from '../../core/notices';
import { fetchPerson, type PeopleKind, type Person, personTitle, statusCodes } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { Work } from '../../core/work';

const outcomes: Readonly<Record<PeopleAnswer, number>> = {
  accept: statusCodes.accepted,
  reject: statusCodes.rejected,
  cancel: statusCodes.rejected,
  remove: statusCodes.rejected,
};

/** What is between the user and one friend or technician, and what the user does about it. */
export class Relation {
  readonly work: Work;
  /** The user has answered while the page was open. */
  hasAnswered = false;
  readonly current: Loading<Person>;
  /** What the last answer has led to, until the cloud tells more. */
  private outcome: number | undefined = undefined;

  constructor(
    private readonly hub: Pick<Hub, 'lists' | 'sharing'>,
    private readonly kind: PeopleKind,
    private readonly id: number,
    /** From a list, to show before the cloud has answered. */
    private readonly known: Person | undefined,
    notices: Notices,
  ) {
    this.work = new Work({
      tellLate: (failure) => {
        // With another account meanwhile it concerns nobody.
        if (!(failure instanceof StateFailure)) tellFailure(notices, failure, this.person && personTitle(this.person));
      },
    });
    this.current = new Loading(() => fetchPerson(hub.lists.services.newCabinet, kind, id));
    makeAutoObservable<Relation, 'hub' | 'kind' | 'id' | 'known'>(this, {
      work: false,
      current: false,
      hub: false,
      kind: false,
      id: false,
      known: false,
    });
  }

  get person(): Person | undefined {
    const person = this.current.value ?? this.known;
    return person && { ...person, status: this.outcome ?? person.status ?? this.known?.status };
  }

  answer(answer: PeopleAnswer): Promise<boolean> {
    return this.work.run(async () => {
      await this.hub.sharing.answer(this.kind, this.id, answer);
      runInAction(() => {
        this.hasAnswered = true;
        this.outcome = outcomes[answer];
      });
    });
  }

  /** After an answer: how the cloud has it now. */
  async reload(): Promise<void> {
    await this.current.load();
    if (this.current.state === 'loaded') runInAction(() => (this.outcome = undefined));
  }

  close(): void {
    this.work.leave();
    this.current.close();
  }
}
