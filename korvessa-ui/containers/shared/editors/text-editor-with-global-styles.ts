import { TextEditorLabeled } from "korvessa-ui/components/forms/formatted/labeled/text-editor";
import type { WidgetConfig } from "korvessa-utilities/common/style-setting";
import type { ComponentProps, ComponentType } from "korvessa-vendor/react";

type Props = ComponentProps<typeof TextEditorLabeled> & Readonly<{ widgetConfig?: WidgetConfig | undefined }>;

/** Takes the place of the field for rich text where plain text is enough. It looks like the page around it. */
export const TextEditorWithGlobalStyles: ComponentType<Props> = TextEditorLabeled;
