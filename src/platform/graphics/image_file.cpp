/*
 * Decodes PNG and JPEG bytes into rows of Color32 and encodes such rows as PNG. ReadImage picks
 * the decoder by the first byte. Both decoders call MakeRoom between reading the header and
 * decoding the pixels, so the size is checked before memory is reserved for them. Pictures are
 * stored bottom row first while the libraries count from the top, so reading and writing both flip
 * the rows.
 */
#include "platform/graphics/image_file.h"

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <csetjmp>

#include "platform/core/errors.h"

namespace platform {
namespace {

// Bounds each side before multiplying: the product then stays within 2^28, and a row of at most
// 65536 bytes fits an int. A limit of 2^26 pixels admits 8192 x 8192 but not 16384 x 8192.
bool MakeRoom(ImageData& image, std::size_t width, std::size_t height, std::size_t mostPixels) {
  constexpr std::size_t largestSide = 16384;
  if (width < 1 || height < 1 || width > largestSide || height > largestSide || width * height > mostPixels) {
    return false;
  }
  image.Width = static_cast<int>(width);
  image.Height = static_cast<int>(height);
  image.Pixels.resize(width * height);
  return true;
}

// libpng takes a negative stride as bottom-up order, with the pointer still at the start of the
// buffer. A width of 3 gives -12.
int RowFromBottom(const ImageData& image) {  // bytes of a row; negative, because row 0 is at the bottom
  return -image.Width * static_cast<int>(sizeof(Color32));
}

/// Whether each chunk of a PNG lies inside the file. libpng allocates as much memory as a chunk claims to need.
bool HasItsParts(std::span<const std::uint8_t> file) {
  constexpr std::size_t signature = 8, head = 8, checksum = 4;  // length and type precede the data
  for (std::size_t at = signature; at + head <= file.size();) {
    std::size_t length = 0;
    for (std::size_t i = 0; i < 4; ++i) length = length << 8 | file[at + i];
    if (std::ranges::equal(file.subspan(at + 4, 4), std::string_view("IEND"))) return true;
    // A chunk at 8 with 13 bytes of data is followed by the next one at 8 + 8 + 13 + 4 = 33.
    at += head + length + checksum;
    if (at > file.size()) return false;
  }
  return true;
}

bool ReadPng(std::span<const std::uint8_t> file, ImageData& image, std::size_t mostPixels) {
  if (!HasItsParts(file)) return false;
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  // Releases what libpng allocated on every return below, including the one after a refused size.
  ScopeExit close([&] { png_image_free(&png); });
  if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return false;
  png.format = PNG_FORMAT_RGBA;
  if (!MakeRoom(image, png.width, png.height, mostPixels)) return false;
  image.HasAlpha = true;
  return png_image_finish_read(&png, nullptr, image.Pixels.data(), RowFromBottom(image), nullptr) != 0;
}

struct JpegReader {
  jpeg_decompress_struct Jpeg{};
  jpeg_error_mgr Errors{};
  jpeg_progress_mgr Progress{};
  std::jmp_buf Failed{};
};

/// libjpeg reports errors with longjmp, so no local variable here may need a destructor.
bool DecodeJpeg(JpegReader& reader, std::span<const std::uint8_t> file, ImageData& image, std::size_t mostPixels) {
  jpeg_decompress_struct& jpeg = reader.Jpeg;
  jpeg.err = jpeg_std_error(&reader.Errors);
  jpeg.client_data = &reader;
  reader.Errors.error_exit = [](j_common_ptr common) {
    std::longjmp(static_cast<JpegReader*>(common->client_data)->Failed, 1);
  };
  // Negative levels warn of damaged data: treat them as errors.
  reader.Errors.emit_message = [](j_common_ptr common, int level) {
    if (level < 0 && common->err->msg_code != JWRN_EXTRANEOUS_DATA) common->err->error_exit(common);
  };
  // Must be set before the first libjpeg call that can fail, because error_exit jumps back to
  // here. setjmp then returns a second time with 1, and the function ends with false.
  if (setjmp(reader.Failed)) return false;

  jpeg_create_decompress(&jpeg);
  // Limits the passes, because each one decodes the whole picture.
  reader.Progress.progress_monitor = [](j_common_ptr common) {
    constexpr int mostPasses = 100;
    if (reinterpret_cast<j_decompress_ptr>(common)->input_scan_number > mostPasses) common->err->error_exit(common);
  };
  // Set only after jpeg_create_decompress, which clears the struct except for err and client_data.
  jpeg.progress = &reader.Progress;
  jpeg_mem_src(&jpeg, file.data(), file.size());
  jpeg_read_header(&jpeg, TRUE);
  jpeg.out_color_space = JCS_EXT_RGBA;
  if (!MakeRoom(image, jpeg.image_width, jpeg.image_height, mostPixels)) return false;
  jpeg_start_decompress(&jpeg);
  while (jpeg.output_scanline < jpeg.output_height) {
    // libjpeg delivers the top row first: with a height of 4, scanline 0 goes to row 3 and
    // scanline 3 to row 0.
    std::size_t row = jpeg.output_height - 1 - jpeg.output_scanline;
    auto* pixels = reinterpret_cast<JSAMPROW>(image.Pixels.data() + row * jpeg.output_width);
    jpeg_read_scanlines(&jpeg, &pixels, 1);
  }
  return true;
}

bool ReadJpeg(std::span<const std::uint8_t> file, ImageData& image, std::size_t mostPixels) {
  JpegReader reader;
  // The cleanup is here rather than in DecodeJpeg, so that the longjmp does not jump over a
  // destructor.
  ScopeExit close([&] { jpeg_destroy_decompress(&reader.Jpeg); });
  return DecodeJpeg(reader, file, image, mostPixels);
}

}  // namespace

std::optional<ImageData> ReadImage(std::span<const std::uint8_t> file, std::size_t mostPixels) {
  // Both decoders write four bytes per pixel straight into the Color32 array.
  static_assert(sizeof(Color32) == 4);
  if (file.empty()) return {};
  ImageData image;
  // A JPEG starts with the byte FF and a PNG with 89. Other files go to ReadPng too, where libpng
  // refuses a wrong signature.
  bool isJpeg = file[0] == 0xFF;
  if (!(isJpeg ? ReadJpeg(file, image, mostPixels) : ReadPng(file, image, mostPixels))) return {};
  return image;
}

std::vector<std::uint8_t> WritePng(const ImageData& image) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = static_cast<png_uint_32>(image.Width);
  png.height = static_cast<png_uint_32>(image.Height);
  png.format = PNG_FORMAT_RGBA;
  png.flags = PNG_IMAGE_FLAG_FAST;  // fast compression, because the game waits for it
  ScopeExit close([&] { png_image_free(&png); });
  // This is an upper bound. The write call replaces it with the real length, to which the vector
  // is cut afterwards.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::vector<std::uint8_t> file(size);
  if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.Pixels.data(), RowFromBottom(image), nullptr)) {
    throw InvalidOperationError(std::string("cannot write the PNG: ") + png.message);
  }
  file.resize(size);
  return file;
}

}  // namespace platform
