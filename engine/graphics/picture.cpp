#include "engine/graphics/picture.h"

// The header jpeglib.h needs stdio before it.
#include <cstdio>

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstring>
#include <memory>

#include "engine/base/error.h"

namespace engine {

REGISTER_TYPE(PixelTexture);

namespace {

constexpr int largest = 8192;  // the longest side of a picture, in pixels
// Most pixels in a file from outside; they take 64 MB.
constexpr size_t mostPixels = size_t{1} << 24;
constexpr int mostPasses = 100;  // passes of a JPEG; usual ones have 10

Vec2i checked(uint32_t width, uint32_t height, size_t most = size_t{largest} * largest) {
  if (width == 0 || height == 0 || width > largest || height > largest ||
      size_t{width} * height > most) {
    throw Error("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                " pixels is refused");
  }
  return {static_cast<int>(width), static_cast<int>(height)};
}

// Reading PNG files

// Copies only those parts of a PNG file that make the picture. Any other part may claim gigabytes,
// or unpack to them, and the library would believe it.
Bytes withoutTexts(const Bytes& file) {
  constexpr std::string_view used[] = {"IHDR", "PLTE", "tRNS", "gAMA",
                                       "cHRM", "sRGB", "IDAT", "IEND"};
  constexpr size_t frame = 12;  // bytes for length, name and checksum around each part
  size_t at = 8;
  Bytes result(file.begin(), file.begin() + at);
  while (file.size() - at >= frame) {
    size_t length = 0;
    for (size_t i = 0; i < 4; ++i) length = length << 8 | file[at + i];
    size_t end = at + std::min(frame + length, file.size() - at);
    if (std::ranges::count(used, asText(file).substr(at + 4, 4))) {
      result.insert(result.end(), file.begin() + at, file.begin() + end);
    }
    at = end;
  }
  return result;
}

Picture readPng(const Bytes& whole) {
  const Bytes file = withoutTexts(whole);
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  std::unique_ptr<png_image, void (*)(png_image*)> end(&image, &png_image_free);
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) {
    throw Error(std::string("a broken PNG: ") + image.message);
  }
  Picture picture{checked(image.width, image.height, mostPixels), {}};
  image.format = PNG_FORMAT_RGBA;
  picture.pixels.resize(static_cast<size_t>(image.width) * image.height);
  // The step to the next row is negative, since the pixels begin with the file's last row.
  int row = -static_cast<int>(PNG_IMAGE_ROW_STRIDE(image));
  if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), row, nullptr)) {
    throw Error(std::string("a broken PNG: ") + image.message);
  }
  return picture;
}

// Reading JPEG files. The library reports errors by a call that must not return.

struct JpegErrors {
  jpeg_error_mgr manager;
  jmp_buf leave;
  char text[JMSG_LENGTH_MAX];
};

struct JpegProgress {
  jpeg_progress_mgr manager;
  const std::atomic<bool>* givenUp;
};

void fail(j_common_ptr info) {
  auto* errors = reinterpret_cast<JpegErrors*>(info->err);
  info->err->format_message(info, errors->text);
  longjmp(errors->leave, 1);
}

// A warning of the library means that something is missing or wrong in the file, so the file counts
// as broken. Only stray bytes between its parts do no harm.
void warn(j_common_ptr info, int level) {
  if (level < 0 && info->err->msg_code != JWRN_EXTRANEOUS_DATA) fail(info);
}

// Ends the reading of a JPEG with too many passes: each costs as much as a whole picture, and a
// small file has room for thousands.
void watch(j_common_ptr info) {
  int pass = reinterpret_cast<j_decompress_ptr>(info)->input_scan_number;
  const std::atomic<bool>* givenUp = reinterpret_cast<JpegProgress*>(info->progress)->givenUp;
  if (pass <= mostPasses && !(givenUp && *givenUp)) return;
  auto* errors = reinterpret_cast<JpegErrors*>(info->err);
  std::strcpy(errors->text, pass > mostPasses ? "too many passes" : "given up");
  longjmp(errors->leave, 1);
}

struct JpegReader {
  explicit JpegReader(const std::atomic<bool>* givenUp) : progress{{&watch, 0, 0, 0, 0}, givenUp} {
    info.err = jpeg_std_error(&errors.manager);
    errors.manager.error_exit = &fail;
    errors.manager.emit_message = &warn;
  }
  ~JpegReader() { jpeg_destroy_decompress(&info); }

  // These functions use nothing that has a destructor, since a failure jumps out of them.
  bool begin(const Bytes& file) {
    if (setjmp(errors.leave)) return false;
    jpeg_create_decompress(&info);
    info.progress = &progress.manager;
    jpeg_mem_src(&info, file.data(), file.size());
    jpeg_read_header(&info, TRUE);
    info.out_color_space = JCS_EXT_RGBA;
    return true;
  }
  bool read(Color32* pixels, int width, int height) {
    if (setjmp(errors.leave)) return false;
    jpeg_start_decompress(&info);
    while (info.output_scanline < info.output_height) {
      JSAMPROW row = reinterpret_cast<JSAMPROW>(
          pixels + static_cast<size_t>(height - 1 - info.output_scanline) * width);
      jpeg_read_scanlines(&info, &row, 1);
    }
    jpeg_finish_decompress(&info);
    return true;
  }

  jpeg_decompress_struct info{};
  JpegErrors errors{};
  JpegProgress progress;
};

Picture readJpeg(const Bytes& file, const std::atomic<bool>* givenUp) {
  JpegReader reader(givenUp);
  auto broken = [&reader] { return Error(std::string("a broken JPEG: ") + reader.errors.text); };
  if (!reader.begin(file)) throw broken();
  Picture picture{checked(reader.info.image_width, reader.info.image_height, mostPixels), {}};
  picture.pixels.resize(static_cast<size_t>(picture.size.x) * picture.size.y);
  if (!reader.read(picture.pixels.data(), picture.size.x, picture.size.y)) throw broken();
  return picture;
}

}  // namespace

Picture readPicture(const Bytes& file, const std::atomic<bool>* givenUp) {
  std::string_view begin = asText(file).substr(0, 8);
  if (begin == "\x89PNG\r\n\x1a\n") return readPng(file);
  if (begin.starts_with("\xff\xd8\xff")) return readJpeg(file, givenUp);
  throw Error("neither PNG nor JPEG");
}

Bytes writePng(const Picture& picture, bool isQuick) {
  checked(picture.size.x, picture.size.y);
  if (picture.pixels.size() != static_cast<size_t>(picture.size.x) * picture.size.y) {
    throw Error("a picture with another number of pixels than its size says");
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = picture.size.x;
  image.height = picture.size.y;
  image.format = PNG_FORMAT_RGBA;
  if (isQuick) image.flags |= PNG_IMAGE_FLAG_FAST;
  std::unique_ptr<png_image, void (*)(png_image*)> end(&image, &png_image_free);
  int row = -static_cast<int>(PNG_IMAGE_ROW_STRIDE(image));
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  Bytes file(size);
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.pixels.data(), row,
                                 nullptr)) {
    throw Error(std::string("no PNG: ") + image.message);
  }
  file.resize(size);
  return file;
}

// Textures with pixels

PixelTexture::PixelTexture(const Vec2i& size, Format format) : format(format) {
  width = std::max(size.x, 0);
  height = std::max(size.y, 0);
  readable = true;
  next_.resize(static_cast<size_t>(width) * height);
  applied_ = next_;
}

PixelTexture::PixelTexture(Picture picture) : PixelTexture(Vec2i()) {
  width = picture.size.x;
  height = picture.size.y;
  next_ = std::move(picture.pixels);
  applied_ = next_;
}

std::string PixelTexture::slip() const {
  const size_t count = static_cast<size_t>(width) * height;
  return applied_.empty() || applied_.size() == count
             ? Texture::slip()
             : "it needs " + std::to_string(count) + " pixels, not " +
                   std::to_string(applied_.size());
}

Color32 PixelTexture::kept(const Color32& color) const {
  return format == Format::Red ? Color32{color.r, 0, 0, 255} : color;
}

void PixelTexture::fill(const std::vector<Color32>& pixels) {
  if (pixels.size() != next_.size()) {
    throw Error("a texture of " + std::to_string(next_.size()) + " pixels was given " +
                std::to_string(pixels.size()));
  }
  std::ranges::transform(pixels, next_.begin(),
                         [this](const Color32& color) { return kept(color); });
}

void PixelTexture::set(int x, int y, const Color32& color) {
  if (x < 0 || y < 0 || x >= width || y >= height) return;
  next_.at(x + static_cast<size_t>(y) * width) = kept(color);
}

void PixelTexture::apply() { applied_ = next_; }

size_t PixelTexture::memorySize() const {
  return Asset::memorySize() + (next_.size() + applied_.size()) * sizeof(Color32);
}

}  // namespace engine
