/*
 * Fills and looks up texts, turning a format error or an index out of range into a warning and an
 * empty string, so that callers can show the result directly.
 */
#include "ui/text/server_text.h"

#include "framework/needs/log.h"

namespace game {

std::string ServerText::FillWith(std::string_view format, std::span<const TextArgument> arguments) {
  try {
    return FormatTextWith(Culture::Current(), format, arguments);
  } catch (const FormatError& error) {
    Log::LoggerOf<ServerText>().Format(LogLevel::Warn, "Cannot fill the text \"{0}\": {1}", format, error.Message());
    return {};
  }
}

std::string ServerText::At(std::span<const std::string> texts, std::int64_t index) {
  // Both ends are checked because the index is signed: with three texts, 0 to 2 are read, while -1
  // and 3 go to Missing.
  return index >= 0 && index < std::ssize(texts) ? texts[index] : Missing(ToText(index));
}

std::string ServerText::Missing(std::string_view key) {
  Log::LoggerOf<ServerText>().Format(LogLevel::Warn, "The server has sent no text for {0}", key);
  return {};
}

}  // namespace game
