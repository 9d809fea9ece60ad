#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/fields.h"

namespace platform {

struct PatternMatch {
  std::string Text;
  int Start = 0, Length = 0;        // in UTF-16 units, as TextCut takes them
  std::vector<std::string> Groups;  // the first is the whole match; empty for a group without a match
};

/// A regular expression. Patterns come from configuration: an invalid pattern throws ArgumentError. A pattern that
/// needs too many steps for a text throws FormatError.
class TextPattern {
 public:
  TextPattern() : TextPattern("") {}  // matches everything
  explicit TextPattern(std::string_view pattern, bool ignoreCase = false);

  static TextPattern Parse(std::string_view pattern) { return TextPattern(pattern); }

  bool IsMatch(std::string_view text) const;
  std::optional<PatternMatch> Find(std::string_view text) const;
  std::vector<PatternMatch> FindAll(std::string_view text) const;
  // `with` can contain $1, ${1}, ${name} and $$.
  std::string Replace(std::string_view text, std::string_view with) const;
  std::string Replace(std::string_view text, const std::function<std::string(const PatternMatch&)>& with) const;
  std::vector<std::string> Split(std::string_view text) const;

  const std::string& ToText() const;  // the pattern itself

 private:
  struct Compiled;
  std::shared_ptr<const Compiled> compiled;
};

template <>
struct KindFor<TextPattern> : TextKind<TextPattern, &TextPattern::Parse> {};

}  // namespace platform
