/*
 * Turns the bytes of a file into marked base64 text and back, refusing text without the mark.
 */
#include "platform/core/bundle_data.h"

#include "platform/core/base64.h"
#include "platform/core/errors.h"

namespace platform {

std::vector<std::uint8_t> BundleData::Read(std::string_view argument) {
  // Quotes at most 40 characters, because an argument can be as long as a whole file.
  if (!IsIn(argument)) throw FormatError("not the data of a bundle: " + std::string(argument.substr(0, 40)));
  return Base64::Decode(argument.substr(Mark.size()));
}

std::string BundleData::Write(const std::vector<std::uint8_t>& bytes) {
  return std::string(Mark) + Base64::Encode(bytes);
}

}  // namespace platform
