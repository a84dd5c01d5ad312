/*
 * Keeps one table of the kinds of data a new community begins with and derives everything else
 * here from it. The rows go into a flat list in table order, which getDataCreators and
 * requireCopiers walk. The rows that can come from another event are folded into a tree of
 * choices, where rows with a group end up below that group's node. The last export joins the
 * values of kinds and groups into one list of strings. Moving a row therefore changes both when
 * its creator runs and where it is offered.
 */
import { storedValuesOf, table, type ValueOf, valuesOf } from "korvessa-utilities/constants/table";

/** Under which kinds of data are offered together. */
export const DataCreatorTypesGroup = table({ SETTINGS: { value: "SETTINGS", name: "Settings" } });

/**
 * Spread into a row, this puts the kind below the Settings node and makes it selectable; a row
 * with only a group would be filtered out before the tree is built.
 */
const inSettings = { group: DataCreatorTypesGroup.SETTINGS.value, selectableByEvent: true } as const;

/**
 * What a new community begins with, in the order in which it is made: later kinds rely on earlier ones. Those that
 * are `selectableByEvent` can be taken over from another event.
 */
export const DataCreatorTypes = table({
  FORUMS: { value: "FORUMS", name: "Forums" },
  PEOPLE_CONFIG: { value: "PEOPLE_CONFIG", name: "People configurations", selectableByEvent: true },
  MEETINGS_CONFIG: { value: "MEETINGS_CONFIG", name: "Meetings configurations", selectableByEvent: true },
  ORGANIZATIONS_CONFIG: {
    value: "ORGANIZATIONS_CONFIG",
    name: "Organizations configurations",
    selectableByEvent: true,
  },
  SURVEYS: { value: "SURVEYS", name: "Polls", selectableByEvent: true },
  PEOPLE_PROFILE_ADMINS: { value: "PEOPLE_PROFILE_ADMINS", name: "Staff Profiles", selectableByEvent: true },
  COMMUNICATION_TEMPLATES: {
    value: "COMMUNICATION_TEMPLATES",
    name: "Communication Templates",
    selectableByEvent: true,
  },
  STYLES_LOGO: { value: "STYLES_LOGO", name: "Styles and Logos", selectableByEvent: true },
  PEOPLE_PROFILE_SETTINGS: {
    value: "PEOPLE_PROFILE_SETTINGS",
    name: "People & Profile Settings",
    ...inSettings,
  },
  COMMUNICATION_SETTINGS: { value: "COMMUNICATION_SETTINGS", name: "Communication Settings", ...inSettings },
  METADATA_SEO_SETTINGS: { value: "METADATA_SEO_SETTINGS", name: "Metadata & SEO Settings", ...inSettings },
  SINGLE_SIGN_ON_SETTINGS: {
    value: "SINGLE_SIGN_ON_SETTINGS",
    name: "Single Sign On Settings",
    ...inSettings,
  },
  SAMPLES: { value: "SAMPLES", name: "Samples", sampleData: true },
  PEOPLE_MEETINGS_SAMPLES: {
    value: "PEOPLE_MEETINGS_SAMPLES",
    name: "People & Meetings samples",
    sampleData: true,
  },
  PERMISSIONS: { value: "PERMISSIONS", name: "Permissions" },
  CONTENT: { value: "CONTENT", name: "Content", selectableByEvent: true },
});

export type DataCreatorType = ValueOf<typeof DataCreatorTypes>["value"];

/**
 * One shape for all rows: a flag that a row leaves out reads as undefined, which the filters take
 * as no.
 */
type Described = Readonly<{
  value: DataCreatorType;
  name: string;
  group?: ValueOf<typeof DataCreatorTypesGroup>["value"];
  selectableByEvent?: boolean;
  sampleData?: boolean;
}>;

/**
 * Keeps the order of the table, on which the order of creation rests.
 */
export const ALL_DATA_CREATOR_TYPES: readonly Described[] = valuesOf<Described>(DataCreatorTypes);

type Choice = Readonly<{ title: string; key: string }>;
/**
 * Only a group has children, and these are plain choices, so the tree is at most two levels deep.
 */
type Node = Choice & Readonly<{ children?: readonly Choice[] }>;

/**
 * Adds one kind to the tree without changing the tree it was given. A kind without a group becomes
 * a node of its own, under its value.
 */
function offer(nodes: Readonly<Record<string, Node>>, { value, name, group }: Described) {
  const choice = { title: name, key: value };
  if (!group) return { ...nodes, [value]: choice };
  const { name: title } = DataCreatorTypesGroup[group];
  // The first kind of a group makes the node and later ones are appended: after
  // PEOPLE_PROFILE_SETTINGS the SETTINGS node has one child, after COMMUNICATION_SETTINGS two.
  return { ...nodes, [group]: { title, key: group, children: [...(nodes[group]?.children ?? []), choice] } };
}

/** The choices, as a tree, of whoever makes a community after another one. */
export const nestedSelectableCreatorsData: Readonly<Record<string, Node>> = table(
  ALL_DATA_CREATOR_TYPES.filter(({ selectableByEvent }) => selectableByEvent).reduce<Record<string, Node>>(
    offer,
    {},
  ),
);

/**
 * Holds 16 kinds and 1 group, so 17 strings; a group's value must differ from those of the kinds
 * to be told apart here.
 */
export const allCreatorAndGroupsValues: readonly string[] = table([
  ...storedValuesOf(DataCreatorTypes),
  ...storedValuesOf(DataCreatorTypesGroup),
]);
