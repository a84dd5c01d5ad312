import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABEL_SETS, LABELS } = COLLECTIONS_NAMES;

publication("labels/labelSets#byId", ({ find }) => find(LABEL_SETS, "id"));
publication("labels/labels#byIds", ({ find }) => find(LABELS, "ids"));
publication("labels/labels#byLabelSetId", ({ find }) => find(LABELS, "labelSetId"));
publication("labels/labels#bySearch", ({ find }) => find(LABELS, "search"));
