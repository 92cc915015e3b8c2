import { makeAutoObservable, runInAction } from 'mobx';
import { showFailure } from '../../controls/showFailure';
import { StateFailure } from '../../core/api/errors';
import type { Hub } from '../../core/hub';
import { Loading, reloadAndRethrow } from '../../core/loading';
import { statusCodes } from '../../core/model/peoplePaths';
import type { Notices } from '../../core/notices';
import { fetchPerson, type PeopleKind, type Person, displayName } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { TaskRunner } from '../../core/taskRunner';

const statusAfter: Readonly<Record<PeopleAnswer, number>> = {
  accept: statusCodes.accepted,
  reject: statusCodes.rejected,
  cancel: statusCodes.rejected,
  remove: statusCodes.rejected,
};

/** The relation between the user and a friend or technician, with the user's answers. */
export class Relation {
  readonly work: TaskRunner;
  /** Whether the user has answered while the page was open. */
  hasAnswered = false;
  readonly loading: Loading<Person>;
  /** The status after the last answer, until the cloud reports it. */
  private answeredStatus: number | undefined = undefined;

  constructor(
    private readonly hub: Pick<Hub, 'lists' | 'sharing'>,
    private readonly kind: PeopleKind,
    private readonly id: number,
    /** The person as listed, to show until the cloud has answered. */
    private readonly listedPerson: Person | undefined,
    notices: Notices,
  ) {
    this.work = new TaskRunner({
      tellLate: (failure) => {
        // A StateFailure means that the account has changed, and the failure no longer matters.
        if (!(failure instanceof StateFailure)) showFailure(notices, failure, this.person && displayName(this.person));
      },
    });
    this.loading = new Loading(() => fetchPerson(hub.lists.services.newCabinet, kind, id));
    makeAutoObservable<Relation, 'hub' | 'kind' | 'id' | 'listedPerson'>(this, {
      work: false,
      loading: false,
      hub: false,
      kind: false,
      id: false,
      listedPerson: false,
    });
  }

  get person(): Person | undefined {
    const person = this.loading.value ?? this.listedPerson;
    return person && { ...person, status: this.answeredStatus ?? person.status ?? this.listedPerson?.status };
  }

  /** Resolves to whether the cloud has accepted the answer. */
  answer(answer: PeopleAnswer): Promise<boolean> {
    return this.work.run(async () => {
      await this.hub.sharing.answer(this.kind, this.id, answer).catch(reloadAndRethrow(() => this.recheck(answer)));
      runInAction(() => {
        this.hasAnswered = true;
        this.answeredStatus = statusAfter[answer];
      });
    });
  }

  /** Loads the person anew, such as after an answer. */
  async reload(): Promise<void> {
    await this.loading.load();
    if (this.loading.state === 'loaded') runInAction(() => (this.answeredStatus = undefined));
  }

  /** Loads the person after an answer has failed. If the cloud has taken it, only the response got lost. */
  private async recheck(answer: PeopleAnswer): Promise<void> {
    await this.reload();
    if (this.person?.status === statusAfter[answer]) this.work.clearFailure();
  }

  close(): void {
    this.work.detach();
    this.loading.close();
  }
}
