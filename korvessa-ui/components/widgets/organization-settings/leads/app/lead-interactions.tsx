/*
 * Lists a lead's interactions in the order in which they are given, with icon, label, time and,
 * for some kinds, the name of who acted. The names come from the subscription in
 * usePeopleFromInteractions, and the list waits behind a loading sign until it is ready.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { usePeopleFromInteractions } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-people-from-interactions";
import { interactionOf } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";

type Props = Readonly<{
  interactions?: RecordIn<"leads">["interactions"] | undefined;
  communityId: string;
  leadPersonId?: string | undefined;
}>;

/** What has happened between a lead and the organisation. */
export function LeadInteractions({ interactions = [], communityId }: Props) {
  // Both hooks run before the early returns, since React needs the same hooks in the same order at
  // each render, also when the list becomes empty.
  const { isLoading, namesByIds } = usePeopleFromInteractions({ communityId, interactions });
  const format = useDateTimeFormatter();
  if (interactions.length === 0) return null;
  if (isLoading) return <Loading />;
  return (
    <div className="leads-interactions">
      <strong>Last interactions with your organization:</strong>
      <ul className="leads-interactions-list">
        {interactions.map(({ type, personId = "", createdAt }, position) => {
          // A type that is not known gives undefined: the entry then keeps its time but has
          // neither icon nor label.
          const kind = interactionOf(type);
          // A person is named just for kinds that have "by" set. If no name is found, the label
          // stands alone.
          const name = kind?.by && namesByIds[personId];
          return (
            <li key={`${type} ${Number(createdAt)} ${position}`}>
              {/* Some kinds have no icon. Its place stays, so that the texts stand below each other. */}
              <Icon name={kind?.icon} />
              <span>
                {kind?.label}
                {name && ` ${name}`}
                <small>{createdAt && format(createdAt, { showDate: true, showTime: true })}</small>
              </span>
            </li>
          );
        })}
      </ul>
    </div>
  );
}
