#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"
#include "platform/machine/web.h"

namespace game {

/// One picture of the studio's folder.
struct TextureEntry {
  std::filesystem::path Path;
  Ref<Texture2D> Texture;  // belongs to the library

  std::string FileName() const { return Path.filename().string(); }
};

/// Reads the pictures that paints are made of from a folder beside the game, one after the other.
class TextureLibrary : public Behaviour {
 public:
  static constexpr std::string_view FolderName = "studio/images";

  FIELDS(Behaviour)
  std::vector<std::filesystem::path> Files;
  std::filesystem::path Folder;
  std::shared_ptr<WebRequest> Request;
  int Index = 0;                              // of the file that is on its way
  std::vector<TextureEntry> Patterns, Masks;  // the same files in both
  EngineEvent<> BeforeLoad, AfterLoad;
  bool IsLoaded = false;

  void Update() override;
  void Load();   // also anew
  void Clear();  // destroys all textures

  static std::shared_ptr<WebRequest> RequestPicture(const std::filesystem::path& file);  // it has been sent
  static Ref<Texture2D> PictureOf(const WebRequest& finished);  // none, and a line in the log, when it failed
  static Ref<Texture2D> CopyTexture(const Texture2D& source);
  static Ref<Texture2D> MaskFromChannels(const Texture2D& source);  // green becomes grey, red becomes alpha

 private:
  void RequestNext();
};

}  // namespace game
