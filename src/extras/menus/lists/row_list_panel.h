#pragma once

#include "framework/event.h"
#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

struct RowListRecord {
  std::string Name;
  std::int32_t First = 0, Second = 0;
  std::string Note;
  RECORD(Name, First, Second, Note)
};

/// From the server, on the user: a list to show to the player.
struct RowListEvent : EcsEvent, SharedMarker {
  std::string Title;
  std::vector<RowListRecord> Rows;
  FIELDS(EcsEvent, Title, Rows)
};

/// Shows a title, and a line of text for each record.
class RowListPanel : public EntityBehaviour {
 public:
  Ref<Text> TitleText;
  Ref<GameObject> RowContainer, RowPrefab;
  FIELDS(EntityBehaviour, TitleText, RowContainer, RowPrefab)

  static Ref<RowListPanel> Build(GameObject& parent);

  static void FillRow(Text& row, const RowListRecord& record);
  void SetTitle(std::string_view text);
  int ShowRows(const std::vector<RowListRecord>& records);
  void Open();  // removes old rows, unless the panel is already open
  void Close();
  void OnDisable() override;

 private:
  bool isOpen = false;
};

}  // namespace game
