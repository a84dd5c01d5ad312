import { getCollection } from "korvessa-platform/collection/registry";
import { publish } from "korvessa-platform/publications/publish";
import { isTestEnvironment } from "korvessa-utilities/common/ssr";

/** The runs of automated tests; anywhere but on a system under test there are none to be seen. */
publish("tests/tests#all", () => (isTestEnvironment() ? getCollection("tests").find({}) : null));
