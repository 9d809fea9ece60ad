/*
 * Keeps one popup entry per entity under Container. There is no separate list of entries: the
 * child panels themselves are searched by SubjectId, so nothing else has to be kept in step.
 */
#include "ui/popups/hover_list_panel.h"

#include "services/scene/scene_object_util.h"
#include "ui/entities/popup_builder.h"
#include "ui/text/text_label_adapter.h"

namespace game {

Ref<GameObject> HoverListPanel::FindEntry(EntityId key) const {
  for (auto& entry : Container->GetComponentsInChildren<PopupPanel>(true)) {
    if (entry->SubjectId == key) return entry->GetGameObject();
  }
  return {};
}

void HoverListPanel::AddEntry(EntityId key, std::string_view name, std::string_view iconKey, int icon) {
  // An existing entry stays as it is; a different name or icon is ignored. To change them, remove
  // the entry first.
  if (FindEntry(key)) return;
  auto entry = PopupBuilder::Init(key, Instantiate(EntryPrefab), iconKey, false).WithIcon(icon).Show();
  entry->GetComponentInChildren<TextLabelAdapter>(true)->SetText(name);
  entry->GetTransform()->SetParent(Container, false);
  entry->SetActive(true);
}

void HoverListPanel::RemoveEntry(EntityId key) {
  // Removes the entry at once, so that the same key can be added again in this frame.
  if (auto entry = FindEntry(key)) SceneObjectUtil::Discard(entry);
}

void HoverListPanel::Clear() {
  // Discards only objects that carry a PopupPanel; other children of Container stay.
  for (auto& entry : Container->GetComponentsInChildren<PopupPanel>(true))
    SceneObjectUtil::Discard(entry->GetGameObject());
}

}  // namespace game
