export { FilesListWidget } from "korvessa-ui/components/widgets/files-list/files-videos-list";
