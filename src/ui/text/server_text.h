#pragma once

#include "framework/framework.h"

namespace game {

/// Reads texts from the server. A missing or invalid text gives an empty string, and a warning in the log.
struct ServerText {
  /// Replaces placeholders such as "{0}" and "{1:0.0}". Numbers are written as in the user's language.
  template <class... T>
  static std::string Fill(std::string_view format, const T&... arguments) {
    return FillWith(format, std::initializer_list<TextArgument>{arguments...});
  }
  static std::string At(std::span<const std::string> texts, std::int64_t index);
  template <class Key>
  static std::string At(const OrderedMap<Key, std::string>& texts, const Key& key) {
    const std::string* text = texts.Find(key);
    return text ? *text : Missing(ToText(key));
  }

 private:
  static std::string FillWith(std::string_view format, std::span<const TextArgument> arguments);
  static std::string Missing(std::string_view key);
};

}  // namespace game
