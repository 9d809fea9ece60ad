#pragma once

#include "devtools/studio/paint_preset.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "platform/machine/web.h"
#include "platform/ui/dropdown.h"

namespace game {

inline constexpr std::string_view NothingChosen = "(none)";  // the first option of the studio's lists

/// The paints that were saved: a folder each, with a file that describes it and copies of its pictures.
class PresetLibrary : public Behaviour {
 public:
  using Path = std::filesystem::path;
  static constexpr std::string_view FolderName = "studio/presets";

  FIELDS(Behaviour)
  std::vector<std::string> Folders;
  std::vector<Ref<VehiclePaint>> Paints;  // one for each folder
  OrderedMap<std::shared_ptr<WebRequest>, Ref<VehiclePaint>> PendingPatterns, PendingMasks;
  bool IsLoaded = false;
  EngineEvent<> Changed;  // when all are loaded, and when one was added

  void Start() override { Load(); }
  void Update() override;

  bool Load();  // true when no picture has to be waited for
  void Add(std::string folder, const Ref<VehiclePaint>& paint);
  // None while it loads.
  const std::vector<std::string>* LoadedFolders() const { return IsLoaded ? &Folders : nullptr; }
  const std::vector<Ref<VehiclePaint>>* LoadedPaints() const { return IsLoaded ? &Paints : nullptr; }

  static Path CreatePresetFolder();                                      // a new one, named after this moment
  static std::shared_ptr<ConfigMap> ReadPresetFile(const Path& folder);  // none without the file
  static bool ImageAvailable(const Path& folder, const std::string& name);

 private:
  void LoadPreset(const Path& folder);
  bool FinishIfDone();

  bool hasBegun = false;
};

/// Offers the presets: option i stands for preset i - 1.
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
