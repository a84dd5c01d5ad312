export { default as MyQrCodeWidget } from "korvessa-ui/components/widgets/my-qr-code/my-qr-code";
