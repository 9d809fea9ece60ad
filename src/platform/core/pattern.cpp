// Compiles a regular expression with PCRE2 and uses it to search, replace in and split UTF-8 text.
// The constructor fills one `Compiled`, which is const from then on and shared by copies of the
// pattern. The search methods hand `Walk` a callback that gets byte positions as a `Found` and
// returns whether to go on; `Describer` turns these into UTF-16 positions where a caller sees
// them. The code unit width has to be defined before pcre2.h is included.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "platform/core/pattern.h"

#include <pcre2.h>

#include <algorithm>

#include "platform/core/errors.h"
#include "platform/core/text.h"

namespace platform {
namespace {

constexpr std::uint32_t MostSteps = 200'000;     // at each position of the text
constexpr std::uint32_t MostMemory = 64 * 1024;  // in KiB

// A message too long for the buffer is cut but still ends with a zero.
std::string Explain(int error) {
  PCRE2_UCHAR8 text[256];
  pcre2_get_error_message_8(error, text, sizeof text);
  return reinterpret_cast<char*>(text);
}

// An empty view can have a null data pointer; PCRE2 gets an empty literal then.
PCRE2_SPTR8 Bytes(std::string_view text) { return reinterpret_cast<PCRE2_SPTR8>(text.data() ? text.data() : ""); }

/// Positions of the groups of one match, in bytes. The first group is the whole match.
struct Found {
  std::vector<std::pair<std::size_t, std::size_t>> Groups;
  std::size_t Start() const { return Groups[0].first; }
  std::size_t End() const { return Groups[0].second; }
};

}  // namespace

struct TextPattern::Compiled {
  std::string Pattern;
  std::unique_ptr<pcre2_code_8, decltype(&pcre2_code_free_8)> Code{nullptr, pcre2_code_free_8};
  std::unique_ptr<pcre2_match_context_8, decltype(&pcre2_match_context_free_8)> Limits{
      pcre2_match_context_create_8(nullptr), pcre2_match_context_free_8};

  /// Calls `use` for each match, from left to right, until it returns false.
  template <class F>
  void Walk(std::string_view text, const F& use) const {
    std::unique_ptr<pcre2_match_data_8, decltype(&pcre2_match_data_free_8)> data(
        pcre2_match_data_create_from_pattern_8(Code.get(), nullptr), pcre2_match_data_free_8);
    // With `<=`, an empty match at the end of the text counts too: `a*` on "ba" gives an empty
    // match at 0, "a" at 1 and an empty one at 2.
    for (std::size_t start = 0; start <= text.size();) {
      int count = pcre2_match_8(Code.get(), Bytes(text), text.size(), start, 0, data.get(), Limits.get());
      if (count == PCRE2_ERROR_NOMATCH) return;
      // Exceeding MostSteps or MostMemory also arrives here as a negative code, so a costly
      // pattern throws instead of running on.
      if (count < 0) throw FormatError("the pattern '" + Pattern.substr(0, 100) + "' failed: " + Explain(count));
      const std::size_t* places = pcre2_get_ovector_pointer_8(data.get());
      Found found;
      for (std::uint32_t i = 0; i < pcre2_get_ovector_count_8(data.get()); ++i) {
        // `count` is one more than the highest group that took part; a skipped group below it is
        // marked as unset. Both cases become an empty range, so that a group's index stays equal
        // to its number.
        bool took = static_cast<int>(i) < count && places[2 * i] != PCRE2_UNSET;
        found.Groups.emplace_back(took ? places[2 * i] : 0, took ? places[2 * i + 1] : 0);
      }
      found.Groups[0].first = std::min(found.Start(), found.End());  // \K can move the start behind the end
      if (!use(found)) return;
      start = found.End();
      if (found.Start() == found.End()) {  // an empty match: continue behind the next character
        if (start >= text.size()) return;
        // Without this step the same empty match would be found forever. Moving by a whole
        // character keeps `start` out of the middle of a UTF-8 sequence.
        std::string_view rest = text.substr(start);
        NextCharacter(rest);
        start = text.size() - rest.size();
      }
    }
  }

  /// If `mark` starts with "$1", "${1}" or "${name}", cuts this off and adds the group's text to `result`. Returns
  /// false for any other use of the dollar.
  bool TakeGroup(std::string_view& mark, std::string_view text, const Found& found, std::string& result) const {
    std::size_t start = 1, end;
    bool braces = mark.substr(1).starts_with('{');
    if (braces) {
      end = mark.find('}', start = 2);
      if (end == mark.npos) return false;
    } else {
      // Takes all digits: "$12" means group 12, while "${1}2" is group 1 followed by a 2.
      end = std::min(mark.find_first_not_of("0123456789", 1), mark.size());
    }
    std::string name(mark.substr(start, end - start));
    std::int32_t index = -1;
    if (!TryParseInt32(name, index) && !name.empty()) {
      // The lookup needs the terminating zero of `name`, and returns a negative number for an
      // unknown name.
      index = pcre2_substring_number_from_name_8(Code.get(), Bytes(name));
    }
    if (name.empty() || index < 0 || static_cast<std::size_t>(index) >= found.Groups.size()) return false;
    auto [from, to] = found.Groups[index];
    result.append(text.substr(from, to - from));
    mark.remove_prefix(end + braces);
    return true;
  }
};

namespace {

/// Converts positions in bytes to UTF-16 units. Matches must come from left to right, because each position is counted
/// from the previous one.
class Describer {
 public:
  explicit Describer(std::string_view text) : text(text) {}
  PatternMatch operator()(const Found& found) {
    // For `\d` on "é1é2" the matches start at bytes 2 and 5. The first adds 1 unit for "é", the
    // second 2 for "1é", which gives the positions 1 and 3.
    units += TextLength(text.substr(bytes, found.Start() - bytes));
    bytes = found.Start();
    PatternMatch match{.Start = units, .Groups = {}};
    for (auto [from, to] : found.Groups) match.Groups.emplace_back(text.substr(from, to - from));
    match.Text = match.Groups[0];
    match.Length = TextLength(match.Text);
    return match;
  }

 private:
  std::string_view text;
  std::size_t bytes = 0;
  int units = 0;
};

}  // namespace

TextPattern::TextPattern(std::string_view pattern, bool ignoreCase) {
  auto made = std::make_shared<Compiled>();
  made->Pattern = pattern;
  std::uint32_t options =
      PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF | PCRE2_ALT_BSUX | (ignoreCase ? PCRE2_CASELESS : 0);
  int error;
  std::size_t place;
  std::unique_ptr<pcre2_compile_context_8, decltype(&pcre2_compile_context_free_8)> settings(
      pcre2_compile_context_create_8(nullptr), pcre2_compile_context_free_8);
  // Set explicitly because the default depends on how the library was built. Only \n ends a line,
  // so `.` matches \r.
  pcre2_set_newline_8(settings.get(), PCRE2_NEWLINE_LF);
  made->Code.reset(pcre2_compile_8(Bytes(pattern), pattern.size(), options, &error, &place, settings.get()));
  if (!made->Code) {
    throw ArgumentError("'" + std::string(pattern.substr(0, 100)) + "' is not a valid pattern: " + Explain(error) +
                        " at " + std::to_string(place));
  }
  pcre2_set_match_limit_8(made->Limits.get(), MostSteps);
  pcre2_set_heap_limit_8(made->Limits.get(), MostMemory);
  compiled = std::move(made);
}

bool TextPattern::IsMatch(std::string_view text) const {
  bool matches = false;
  // Returning false ends the walk at the first match.
  compiled->Walk(text, [&](const Found&) { return matches = true, false; });
  return matches;
}

std::optional<PatternMatch> TextPattern::Find(std::string_view text) const {
  std::optional<PatternMatch> match;
  compiled->Walk(text, [&](const Found& found) { return match = Describer(text)(found), false; });
  return match;
}

std::vector<PatternMatch> TextPattern::FindAll(std::string_view text) const {
  std::vector<PatternMatch> matches;
  // One describer serves the whole walk, so the text before a match is not counted again for each
  // one.
  Describer describe(text);
  compiled->Walk(text, [&](const Found& found) { return matches.push_back(describe(found)), true; });
  return matches;
}

std::string TextPattern::Replace(std::string_view text, std::string_view with) const {
  std::string result;
  std::size_t last = 0;
  compiled->Walk(text, [&](const Found& found) {
    result.append(text.substr(last, found.Start() - last));
    last = found.End();
    for (std::string_view rest = with; !rest.empty();) {
      if (rest[0] == '$' && compiled->TakeGroup(rest, text, found, result)) continue;
      // Reached for plain text and for a dollar that names no group. "$$1" gives "$1": one dollar
      // is written, two are skipped, and the 1 follows as text.
      result += rest[0];
      rest.remove_prefix(rest.starts_with("$$") ? 2 : 1);
    }
    return true;
  });
  return result.append(text.substr(last));
}

std::string TextPattern::Replace(std::string_view text,
                                 const std::function<std::string(const PatternMatch&)>& with) const {
  std::string result;
  std::size_t last = 0;
  Describer describe(text);
  compiled->Walk(text, [&](const Found& found) {
    // The returned text is inserted as it is; a "$1" in it has no special meaning.
    result.append(text.substr(last, found.Start() - last)).append(with(describe(found)));
    last = found.End();
    return true;
  });
  return result.append(text.substr(last));
}

std::vector<std::string> TextPattern::Split(std::string_view text) const {
  std::vector<std::string> parts;
  std::size_t last = 0;
  compiled->Walk(text, [&](const Found& found) {
    // Adjacent separators give empty parts: "a,,b" split at "," becomes "a", "" and "b". The text
    // of groups is not added to the parts.
    parts.emplace_back(text.substr(last, found.Start() - last));
    last = found.End();
    return true;
  });
  // Added even if empty, so there is one part more than there are matches, and a text without a
  // match comes back whole.
  parts.emplace_back(text.substr(last));
  return parts;
}

const std::string& TextPattern::ToText() const { return compiled->Pattern; }

}  // namespace platform
