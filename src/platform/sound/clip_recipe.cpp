/*
 * Turns the text of a sound book into recipes and snapshots. Read cuts comments off each line,
 * ReadLine tells snapshots from clips, and ReadClip splits a clip at semicolons into a head
 * followed by layers and chords. Mistakes are thrown as FormatError from the place that finds
 * them, and Read adds the line number, so one bad line rejects the whole book.
 */
#include "platform/sound/clip_recipe.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <locale>
#include <sstream>

#include "platform/core/errors.h"

namespace platform {
namespace {

constexpr std::string_view kinds[] = {"noise", "tone", "metal", "grains", "pad", "drops"};
constexpr std::string_view layerWords[] = {"gain",  "at",    "rise", "fall", "low",  "high",  "band",  "width",
                                           "parts", "slope", "chop", "sway", "size", "pitch", "steps", "up"};

double ReadNumber(const std::string& text) {
  std::istringstream in(text);
  in.imbue(std::locale::classic());
  double value = 0;
  // The whole text must be used up, so "12x" is refused as well as an empty text. The classic
  // locale above makes the decimal sign a point on every system.
  if (!(in >> value) || !in.eof()) throw FormatError("\"" + text + "\" is not a number");
  return value;
}

ClipGlide ReadGlide(const std::string& text) {
  const auto arrow = text.find('>');
  const double from = ReadNumber(text.substr(0, arrow));
  // "900>120" becomes 900 and 120; "900" becomes 900 twice, which is a steady value.
  return {from, arrow == std::string::npos ? from : ReadNumber(text.substr(arrow + 1))};
}

std::vector<double> ReadChord(const std::string& text) {
  std::vector<double> keys;
  std::istringstream parts(text);
  // "57.60.64" gives three keys. As the point separates keys, a key cannot have decimals.
  for (std::string key; std::getline(parts, key, '.');) keys.push_back(ReadNumber(key));
  return keys;
}

/// Returns the next word. Throws if there is none.
std::string Next(std::istream& words) {
  std::string word;
  if (!(words >> word)) throw FormatError("a value is missing at the end");
  return word;
}

ClipRecipe ReadHead(std::istream& words, std::string name) {
  ClipRecipe clip;
  clip.Name = clip.Chance = std::move(name);
  clip.Seconds = ReadNumber(Next(words));
  if (!(clip.Seconds >= 0.1 && clip.Seconds <= 600)) throw FormatError("a clip must last 0.1 to 600 seconds");
  for (std::string word; words >> word;) {
    if (word == "loop") {
      clip.Loops = true;
    } else if (word == "wide") {
      clip.IsWide = true;
    } else if (word == "level") {
      clip.Level = ReadNumber(Next(words));
    } else if (word == "room") {
      clip.Room = ReadNumber(Next(words));
    } else if (word == "chance") {
      clip.Chance = Next(words);
    } else {
      throw FormatError("unknown setting of a clip: \"" + word + "\"");
    }
  }
  return clip;
}

ClipLayer ReadLayer(std::istream& words, const std::string& kind) {
  if (std::ranges::find(kinds, kind) == std::end(kinds)) throw FormatError("unknown layer \"" + kind + "\"");
  // The kind is also the first word, so numbers directly behind it belong to it, as in "metal
  // 150".
  ClipLayer layer{.Kind = kind, .Words = {{kind, {}}}};
  auto values = layer.Words.begin();
  for (std::string word; words >> word;) {
    if (std::isalpha(static_cast<unsigned char>(word.front())) == 0) {
      values->second.push_back(ReadGlide(word));
    } else if (std::ranges::find(layerWords, word) != std::end(layerWords)) {
      // A repeated word continues its earlier list instead of replacing it.
      values = layer.Words.try_emplace(word).first;
    } else {
      throw FormatError("unknown setting of a layer: \"" + word + "\"");
    }
  }
  return layer;
}

ClipRecipe ReadClip(const std::string& line) {
  std::istringstream parts(line);
  std::string part;
  std::getline(parts, part, ';');
  std::istringstream head(part);
  ClipRecipe clip = ReadHead(head, Next(head));
  while (std::getline(parts, part, ';')) {
    std::istringstream words(part);
    const std::string kind = Next(words);
    if (kind != "chords") {
      clip.Layers.push_back(ReadLayer(words, kind));
      continue;
    }
    for (std::string word; words >> word;) clip.Chords.push_back(ReadChord(word));
  }
  // Checked after all parts are read, because chords may stand behind the layer that plays them.
  // The synthesis divides by their number.
  const bool isPlayed = std::ranges::any_of(
      clip.Layers, [](const ClipLayer& layer) { return layer.Kind == "pad" || layer.Kind == "drops"; });
  if (isPlayed && clip.Chords.empty()) throw FormatError("the music has no chords");
  return clip;
}

void ReadLine(SoundBook& book, const std::string& line) {
  std::istringstream words(line);
  std::string first;
  if (!(words >> first)) return;
  if (first != "snapshot") {
    ClipRecipe clip = ReadClip(line);
    // A later clip with the same name replaces the earlier one.
    book.Clips[clip.Name] = std::move(clip);
    return;
  }
  const std::string name = Next(words);
  SnapshotSound& sound = book.Snapshots[name];
  sound.Decibels = static_cast<float>(ReadNumber(Next(words)));
  if (std::string tone; words >> tone) sound.HighestTone = static_cast<float>(ReadNumber(tone));
}

}  // namespace

double ClipGlide::At(double share) const {
  // Equal steps of the share multiply by equal factors: 900>120 is about 329 at 0.5, not 510. The
  // early return also avoids 0/0 for an unset glide.
  return IsSteady() ? From : From * std::pow(To / From, std::clamp(share, 0.0, 1.0));
}

ClipGlide ClipLayer::Glide(std::string_view word, double otherwise, std::size_t place) const {
  auto found = Words.find(word);
  // A word with too few values counts as missing for the later places: "chop 12" has no second
  // value, so its depth is the default.
  return found == Words.end() || found->second.size() <= place ? ClipGlide{otherwise, otherwise} : found->second[place];
}

SoundBook SoundBook::Read(std::string_view text) {
  SoundBook book;
  std::istringstream lines{std::string(text)};
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    try {
      ReadLine(book, line.substr(0, line.find('#')));
    } catch (const FormatError& error) {
      throw FormatError("line " + std::to_string(number) + ": " + error.Message());
    }
  }
  return book;
}

}  // namespace platform
