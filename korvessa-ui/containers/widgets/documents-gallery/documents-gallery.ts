/*
 * Joins the documents gallery's view to the widget composer as "DocumentsGallery".
 */
import { DocumentsGalleryWidget } from "korvessa-ui/components/widgets/documents-gallery";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("DocumentsGallery")(DocumentsGalleryWidget);
