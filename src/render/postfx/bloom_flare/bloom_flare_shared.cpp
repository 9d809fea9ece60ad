/*
 * Supplies the bloom and flare effects with shader property ids, pooled textures, keyword
 * switches, log output and a default gradient. Textures from GetTemporary stay in a shared list,
 * which owns them until Release or ReleaseAll removes them.
 */
#include "render/postfx/bloom_flare/bloom_flare_shared.h"

namespace game {

static PerRun<std::vector<TemporaryTexture>> liveTemporaries;

// Appends the index to the prefix: a count of 3 gives the endings 0, 1 and 2.
BloomFlareIds::List BloomFlareIds::Numbered(const std::string& prefix, int count) {
  List ids;
  for (int i = 0; i < count; ++i) ids.emplace_back(prefix + std::to_string(i));
  return ids;
}

const BloomFlareIds& BloomFlareShared::InitPropertyIds() {
  static const BloomFlareIds ids;
  return ids;
}

Ref<RenderTexture> BloomFlareShared::GetTemporary(FxSize size) {
  const Ref<RenderTexture>& texture = liveTemporaries->emplace_back(size, *Format, ReadWrite);
  texture->WrapMode = WrapMode::Clamp;
  return texture;
}

// Ignores null and textures that are not in the list. Erasing the entry runs its destructor, which
// gives the texture back to the pool.
void BloomFlareShared::Release(const Ref<RenderTexture>& texture) {
  auto live = std::find(liveTemporaries->begin(), liveTemporaries->end(), texture);
  if (!texture || live == liveTemporaries->end()) return;
  texture->DiscardContents();
  liveTemporaries->erase(live);
}

void BloomFlareShared::ReleaseAll() {
  for (const TemporaryTexture& texture : *liveTemporaries) texture->DiscardContents();
  liveTemporaries->clear();
}

void BloomFlareShared::SetKeyword(const Ref<Material>& material, const std::string& keyword, bool on) {
  if (material) on ? material->EnableKeyword(keyword) : material->DisableKeyword(keyword);
}

// Level 0 is a message, 1 a warning and 2 an error; other levels are dropped silently.
void BloomFlareShared::Log(std::string_view text, int level) {
  constexpr std::array write{Debug::Log, Debug::LogWarning, Debug::LogError};
  if (level >= 0 && level < std::ssize(write)) write[level]("Bloom and flare: " + std::string(text), {});
}

// Five opaque keys at 0, 0.25, 0.5, 0.75 and 1, from white to red.
Gradient BloomFlareShared::Spectrum() {
  Gradient gradient;
  for (float time = 0; const Color& color : {Color::White, Color::Blue, Color::Green, Color::Yellow, Color::Red}) {
    gradient.ColorKeys.push_back({color, time});
    gradient.AlphaKeys.push_back({1, time});
    time += 0.25f;
  }
  return gradient;
}

}  // namespace game
