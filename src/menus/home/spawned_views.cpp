/*
 * Shows a view for entities with a SpawnedEntryMarker while there is a SpawnPlace. Marker and
 * place can come in either order: a new marker spawns into the place, and a new place spawns for
 * the markers that already exist. Attaching the entity to the view joins SpawnedView with the
 * entity's data, which is what the Show methods wait for. Each of them fills the parts for one
 * data component. Losing the marker destroys the view, while losing the place only detaches it.
 */
#include "menus/home/spawned_views.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_entry_view.h"
#include "menus/store/card_frame.h"
#include "model/items/entity_looks.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/entities/icon_views.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/numbers/reward_caption.h"

namespace game {

REGISTER(SpawnedEntryMarker);
REGISTER(SpawnCountData);
REGISTER(SpawnQueryData);
REGISTER(SpawnProgressData);
REGISTER(SpawnAmountData);

Ref<GameObject> SpawnPlace::Spawn(IEntity& entity, const Ref<GameObject>& prefab, const Ref<GameObject>& parent) {
  const Ref<GameObject> view = Instantiate(prefab, parent->GetTransform());
  // From here on the entity can match ViewNode, which needs the view and the data on the same
  // entity.
  view->GetComponent<EntityBehaviour>()->AttachEntity(entity);
  return view;
}

void SpawnPlace::SpawnFirst(IEntity& entity, const Ref<GameObject>& prefab, const Ref<GameObject>& parent) {
  Spawn(entity, prefab, parent)->GetTransform()->SetAsFirstSibling();
}

namespace {

class EntityViewSpawnerSystem : public EntityLookup {
 public:
  using PlaceNode = NodeWith<SpawnPlace>;
  using OwnerNode = NodeWith<SpawnedEntryMarker>;
  template <class Value>
  struct ViewNode : Node {
    // With both required, the Show methods can use the view without a check that it has been
    // spawned.
    Has<SpawnedView> View;
    Has<Value> Data;
  };

  EntityViewSpawnerSystem() {
    On<&EntityViewSpawnerSystem::SpawnForOwner>();
    On<&EntityViewSpawnerSystem::SpawnInPlace>();
    On<&EntityViewSpawnerSystem::Despawn>();
    On<&EntityViewSpawnerSystem::DetachAll>();
    On<&EntityViewSpawnerSystem::ShowCount>();
    On<&EntityViewSpawnerSystem::ShowQueryRow>();
    On<&EntityViewSpawnerSystem::ShowProgress>();
    On<&EntityViewSpawnerSystem::ShowAmount>();
  }

  void SpawnForOwner(ComponentAddedEvent&, OwnerNode& owner, All<PlaceNode> place) {
    SpawnPlace::SpawnFirst(*owner.Entity, place->Its->Prefab, place->Its->Parent);
  }
  void SpawnInPlace(ComponentAddedEvent&, PlaceNode& place, Each<All<OwnerNode>> owner) {
    SpawnPlace::SpawnFirst(*owner->Entity, place.Its->Prefab, place.Its->Parent);
  }

  void Despawn(ComponentRemovedEvent&, ViewNode<SpawnedEntryMarker>& owner) {
    const Ref<SpawnedView> view = &*owner.View;
    if (!view) return;
    view->GetComponent<EntityBehaviour>()->DetachEntity();  // now, because the marker can return at once
    Object::Destroy(view->GetGameObject());
  }
  // Destroys nothing, and the entities keep their markers. A later place therefore gets new views
  // for them through SpawnInPlace.
  void DetachAll(ComponentRemovedEvent&, PlaceNode&, Each<All<ViewNode<SpawnedEntryMarker>>> owner) {
    if (const Ref<SpawnedView> view = &*owner->View) view->GetComponent<EntityBehaviour>()->DetachEntity();
  }

  void ShowCount(ComponentAddedEvent&, ViewNode<SpawnCountData>& entry) {
    NumberedEntryView& caption = *entry.View->CountCaption;
    UiExt::SetActive(caption, true);
    // A name replaces the number. Without one, a Number of 5 is passed on as 4.
    entry.Data->Name.empty() ? caption.SetCountText(entry.Data->Number - 1)
                             : caption.CountText->SetContent(entry.Data->Name);
    entry.View->Badge->SetValue(entry.Data->EndTime);
  }

  void ShowQueryRow(ComponentAddedEvent&, ViewNode<SpawnQueryData>& entry) {
    UiExt::SetActive(entry.View->QueryRow, true);
    entry.View->QueryRow->Set(entry.Data->Amount, entry.Data->IconKey, entry.Data->Amount);
    CardFrame::ShowPicture(*entry.View->QueryRow->Icon, entry.Data->IconKey);  // colours the icon of a currency
  }
  void ShowProgress(ComponentAddedEvent&, ViewNode<SpawnProgressData>& entry) {
    // Progress and amount use the same part, so an entity with both kinds of data fills it twice.
    UiExt::SetActive(entry.View->Amount, true);
    entry.View->Amount->SetProgress(entry.Data->Done, entry.Data->Total);
  }

  void ShowAmount(ComponentAddedEvent&, ViewNode<SpawnAmountData>& entry) {
    const IEntity* item = EntityLooks::Find(entry.Data->Item);
    // For an unknown item the part stays as it was, which means hidden unless ShowProgress has
    // shown it.
    if (!item) return;
    UiExt::SetActive(entry.View->Amount, true);
    entry.View->Amount->SetTextAndIcon(EntityLooks::NameOf(*item), EntityLooks::IconOf(*item));
    // Level 2 still counts as incomplete, and level 3 is the first that is complete.
    entry.View->Amount->SetAmount(entry.Data->Amount, entry.Data->Level > 2);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, EntityViewSpawnerSystem);

}  // namespace

}  // namespace game
