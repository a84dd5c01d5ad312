export { default as DocumentsGalleryWidget } from "korvessa-ui/components/widgets/documents-gallery/documents-gallery";
