import { Id, Integer, schema } from "korvessa-platform/schema/schema";

const MOST = 400;

const optional = { optional: true } as const;
const size = { type: Integer, min: 0, max: MOST } as const;
const sized = schema({ size });
const range = schema({ min: { type: Integer, min: 0 }, max: { type: Integer, min: 0 } });

const labels = { type: schema({ size, labelSetId: { ...Id, ...optional } }), ...optional } as const;

const roles = schema({
  /** How many are in the audience, and how many have another part. */
  membersRange: range,
  otherMembersRange: range,
});

/** Which samples a community is to get, and how many of each kind. */
export const wantedSamples = schema({
  communityId: Id,
  accountId: Id,
  user: { type: sized, ...optional },
  location: { type: sized, ...optional },
  organizations: { type: schema({ organization: { type: sized, ...optional }, label: labels }), ...optional },
  meetings: {
    type: schema({
      meeting: {
        type: schema({ size, people: schema({ limit: { type: Integer, min: 0, max: 10 }, roles }) }),
        ...optional,
      },
      label: labels,
    }),
    ...optional,
  },
});
