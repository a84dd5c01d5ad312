import { defaultSession } from "korvessa-platform/client/default";
import { fromServer, serverAddress } from "korvessa-platform/client/server-address";
import { isFields, parse } from "korvessa-platform/ejson";
import { type Upload, UPLOADS_PATH } from "korvessa-utilities/lib/files/upload-path";

export type { Upload };

const toUpload = (text: string): Upload | undefined => {
  const answer = parse(text);
  if (!isFields(answer)) return undefined;
  const { url, filename, mimetype, size } = answer;
  return typeof url === "string" &&
    typeof filename === "string" &&
    typeof mimetype === "string" &&
    typeof size === "number"
    ? { url, filename, mimetype, size }
    : undefined;
};

/**
 * Sends a file that a member has chosen to this server, which keeps it where there is no file service. Answers what a
 * file record holds of it. What is refused is thrown with the server's words, which are for the member.
 */
export const uploadFile = (file: File, onProgress?: (part: number) => void): Promise<Upload> =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open("POST", `${serverAddress()}${UPLOADS_PATH}?name=${encodeURIComponent(file.name)}`);
    request.setRequestHeader("Authorization", `Bearer ${defaultSession().token() ?? ""}`);
    if (file.type) request.setRequestHeader("Content-Type", file.type);
    request.upload.onprogress = ({ loaded, total }) => onProgress?.(total > 0 ? loaded / total : 0);
    request.onerror = () => reject(new Error("The file could not be sent. Please try again."));
    request.onload = () => {
      const upload = request.status === 200 ? toUpload(fromServer(request.responseText)) : undefined;
      if (upload) return resolve(upload);
      // A proxy that refuses a file answers with a page of its own.
      const isPlain = request.getResponseHeader("Content-Type")?.startsWith("text/plain");
      reject(new Error((isPlain && request.responseText.trim()) || "The file could not be kept."));
    };
    request.send(file);
  });
