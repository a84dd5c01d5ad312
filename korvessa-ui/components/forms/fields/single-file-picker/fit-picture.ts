/** Width and height in pixels. */
type PictureSize = readonly [number, number];

export type PictureLimits = Readonly<{
  /** Larger pictures are scaled down to fit. */
  imageMax?: PictureSize | undefined;
  /** Smaller ones are refused. */
  imageMin?: PictureSize | undefined;
}>;

/** How much of a photo's detail is kept when it is written anew. */
const QUALITY = 0.9;

/** A drawing has no size, and what moves would stand still. */
const PHOTOS = ["image/jpeg", "image/png", "image/webp"];

/** As the browser shows it: a camera's photo is turned as its file says. */
async function read(file: File): Promise<HTMLImageElement> {
  const picture = new Image();
  const address = URL.createObjectURL(file);
  picture.src = address;
  try {
    await picture.decode();
    return picture;
  } catch {
    throw new Error(`${file.name} cannot be read as a picture.`);
  } finally {
    URL.revokeObjectURL(address);
  }
}

async function scale(file: File, picture: HTMLImageElement, part: number): Promise<File> {
  const canvas = document.createElement("canvas");
  canvas.width = Math.max(1, Math.round(picture.naturalWidth * part));
  canvas.height = Math.max(1, Math.round(picture.naturalHeight * part));
  canvas.getContext("2d")?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  const scaled = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, file.type, QUALITY));
  if (!scaled) throw new Error(`${file.name} is too large to be made smaller here.`);
  return new File([scaled], file.name, { type: scaled.type });
}

/** The file with a picture of a size that suits its use. Throws, in words for the member, what is no such picture. */
export async function fitPicture(file: File, { imageMax, imageMin }: PictureLimits): Promise<File> {
  const picture = await read(file);
  const { naturalWidth: width, naturalHeight: height } = picture;
  if (imageMin && (width < imageMin[0] || height < imageMin[1]))
    throw new Error(
      `${file.name} has ${width} × ${height} pixels. At least ${imageMin.join(" × ")} are needed.`,
    );
  const part = imageMax ? Math.min(1, imageMax[0] / width, imageMax[1] / height) : 1;
  return part < 1 && PHOTOS.includes(file.type) ? scale(file, picture, part) : file;
}
