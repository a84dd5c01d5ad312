import { TOKEN } from "korvessa-ui/components/shared/editors/meta/plugins/token/tokens";
import {
  buildHtmlSerializer,
  MJML_BLOCK_WRAPPER,
} from "korvessa-ui/components/shared/editors/meta/serializers/build-html-serializer";
import { writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import type { RichElement } from "korvessa-vendor/slate/nodes";

/** A component token is an element of e-mail markup already. */
export const mjmlSerialize = ({ type }: RichElement, html: string): string =>
  type === TOKEN ? html : writeElement(MJML_BLOCK_WRAPPER, {}, html);

/** The form of e-mails: the other one, with an element of e-mail markup around each block. */
export default buildHtmlSerializer({ preSerialize: mjmlSerialize });
