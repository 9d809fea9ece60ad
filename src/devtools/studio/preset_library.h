#pragma once

#include "devtools/studio/paint_preset.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "platform/machine/web.h"
#include "platform/ui/dropdown.h"

namespace game {

inline constexpr std::string_view NothingChosen = "(none)";  // first option of the studio's lists

/// Loads the saved paints. Each paint has a folder with a document and copies of its pictures.
class PresetLibrary : public Behaviour {
 public:
  using Path = std::filesystem::path;
  static constexpr std::string_view FolderName = "studio/presets";

  FIELDS(Behaviour)
  std::vector<std::string> Folders;
  std::vector<Ref<VehiclePaint>> Paints;  // one for each folder
  OrderedMap<std::shared_ptr<WebRequest>, Ref<VehiclePaint>> PendingPatterns, PendingMasks;
  bool IsLoaded = false;
  EngineEvent<> Changed;  // raised when all paints are loaded, and when a paint was added

  void Start() override { Load(); }
  void Update() override;

  bool Load();  // true if there are no pictures to wait for
  void Add(std::string folder, const Ref<VehiclePaint>& paint);
  // Return null while the library is loading.
  const std::vector<std::string>* LoadedFolders() const { return IsLoaded ? &Folders : nullptr; }
  const std::vector<Ref<VehiclePaint>>* LoadedPaints() const { return IsLoaded ? &Paints : nullptr; }

  static Path CreatePresetFolder();                                      // named after the current time
  static std::shared_ptr<ConfigMap> ReadPresetFile(const Path& folder);  // null without a file
  static bool ImageAvailable(const Path& folder, const std::string& name);

 private:
  void LoadPreset(const Path& folder);
  bool FinishIfDone();

  bool hasBegun = false;
};

/// Lists the presets. Option i is preset i - 1, because option 0 means none.
class PresetDropdown : public Behaviour {
 public:
  Ref<PresetLibrary> Library;
  Ref<platform::Dropdown> Dropdown;
  FIELDS(Behaviour, Library, Dropdown)

  void Start() override;
  void Fill();
  void SelectLast();
};

}  // namespace game
