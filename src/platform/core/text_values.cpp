// The text forms behind the kinds of the basic field types.
#include <charconv>
#include <cmath>

#include "platform/core/fields.h"

namespace platform::fields {
namespace {

template <class T>
std::string WriteNumber(T value) {
  // 64 characters are ample: the longest int64 takes 20 and the shortest form of a double at most
  // 24, so the error of to_chars needs no test.
  char buffer[64];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr};
}
template <class T>
bool ReadNumber(std::string_view text, T& value) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  if (text.starts_with('+')) text.remove_prefix(1);
  T read{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
  // Any rest refuses the text, and so does a number out of range, large or tiny. `value` is
  // written only on success.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  value = read;
  return true;
}

}  // namespace

std::string Write(bool value) { return value ? "True" : "False"; }
std::string Write(std::int64_t value) { return WriteNumber(value); }
std::string Write(std::uint64_t value) { return WriteNumber(value); }
std::string Write(float value) { return WriteNumber(value); }
std::string Write(double value) { return WriteNumber(value); }

bool Read(std::string_view text, bool& value) {
  auto is = [&](std::string_view word) {
    // The size test must come first, since std::equal reads as many characters from `word` as
    // `text` has. Setting the bit of value 32 turns an ASCII capital into its small letter: T is
    // 84 and becomes 116, t. Blanks are not skipped here.
    return text.size() == word.size() && std::equal(text.begin(), text.end(), word.begin(), [](char a, char b) { return (a | 32) == b; });
  };
  if (!is("true") && !is("false")) return false;
  value = is("true");
  return true;
}
bool Read(std::string_view text, std::int64_t& value) { return ReadNumber(text, value); }
bool Read(std::string_view text, std::uint64_t& value) { return ReadNumber(text, value); }
bool Read(std::string_view text, float& value) { return ReadNumber(text, value); }
bool Read(std::string_view text, double& value) { return ReadNumber(text, value); }

}  // namespace platform::fields
