import { buildHtmlSerializer } from "korvessa-ui/components/shared/editors/meta/serializers/build-html-serializer";

/** The form of all rich text but e-mails. */
export default buildHtmlSerializer();
