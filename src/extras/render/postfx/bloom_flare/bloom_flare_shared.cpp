/*
 * Hands out the temporary textures that the stages draw into and records each in one list. A stage
 * can return its texture early through that list, and a single call returns whatever is left in
 * it. The shader property ids, the keyword switch, the log and the default gradient are shared
 * from here too.
 */
#include "extras/render/postfx/bloom_flare/bloom_flare_shared.h"

namespace game {

static PerRun<std::vector<Ref<RenderTexture>>> liveTemporaries;

static void GiveBack(const Ref<RenderTexture>& texture) {
  texture->DiscardContents();
  RenderTexture::ReleaseTemporary(texture);
}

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
  size = size.AtLeastOne();
  Ref<RenderTexture> texture = RenderTexture::GetTemporary(size.Width, size.Height, 0, *Format, ReadWrite);
  texture->WrapMode = WrapMode::Clamp;
  return liveTemporaries->emplace_back(texture);
}

void BloomFlareShared::Release(const Ref<RenderTexture>& texture) {
  // The list decides whether a texture goes back, so a second release of the same one, or of null,
  // does nothing.
  if (std::erase(*liveTemporaries, texture) > 0) GiveBack(texture);
}

// The list is emptied before the first texture goes back, so it holds nothing already returned.
void BloomFlareShared::ReleaseAll() { std::ranges::for_each(std::exchange(*liveTemporaries, {}), GiveBack); }

void BloomFlareShared::SetKeyword(const Ref<Material>& material, const std::string& keyword, bool on) {
  if (material) on ? material->EnableKeyword(keyword) : material->DisableKeyword(keyword);
}

void BloomFlareShared::Log(std::string_view text, int level) {
  constexpr std::array write{Debug::Log, Debug::LogWarning, Debug::LogError};
  if (level >= 0 && level < std::ssize(write)) write[level]("Bloom and flare: " + std::string(text), {});
}

Gradient BloomFlareShared::Spectrum() {
  Gradient gradient;
  // The times are 0, 0.25, 0.5, 0.75 and 1, so the five colours span the whole gradient evenly.
  for (float time = 0; const Color& color : {Color::White, Color::Blue, Color::Green, Color::Yellow, Color::Red}) {
    gradient.ColorKeys.push_back({color, time});
    gradient.AlphaKeys.push_back({1, time});
    time += 0.25f;
  }
  return gradient;
}

}  // namespace game
