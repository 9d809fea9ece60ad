/*
 * Spawns at most one decoration on the upper edge and one on the lower, each with a chance of one
 * half. A decoration remembers its position as a share of the width, so Reposition can move it
 * without a new draw.
 */
#include "extras/ui/looks/edge_decoration_spawner.h"

#include "platform/core/random.h"
#include "platform/ui/rect_transform.h"

namespace game {

void EdgeDecorationSpawner::Start() {
  UIBehaviour::Start();
  isStarted = true;
  Respawn();
}
void EdgeDecorationSpawner::OnEnable() {
  UIBehaviour::OnEnable();
  // OnEnable first runs before Start, hence the flag. Later it draws again only if both edges
  // stayed empty.
  if (isStarted && spawned.empty()) Respawn();
}

void EdgeDecorationSpawner::Respawn() {
  for (auto& decoration : std::exchange(spawned, {})) {
    if (decoration.Place) DestroyImmediate(decoration.Place->GetGameObject());
  }
  lastIndex = -1;
  if (Random::Range(0, 2) == 0) Spawn(true);
  if (Random::Range(0, 2) == 0) Spawn(false);
}

/// Returns the index of a random prefab. If there are several, the index differs from the previous one.
int EdgeDecorationSpawner::DrawPrefab() const {
  int count = static_cast<int>(Prefabs.size());
  if (count == 1 || lastIndex < 0) return Random::Range(0, count);
  // Draws from one index fewer and then steps over the previous one: with 4 prefabs and 1 drawn
  // before, 0, 1 and 2 become 0, 2 and 3.
  int drawn = Random::Range(0, count - 1);
  return drawn < lastIndex ? drawn : drawn + 1;
}

void EdgeDecorationSpawner::Spawn(bool isTop) {
  if (Prefabs.empty()) return;
  lastIndex = DrawPrefab();
  auto place = Instantiate(Prefabs[lastIndex], GetTransform())->GetComponent<RectTransform>();
  spawned.push_back({place, Random::Range(0.0f, 1.0f)});
  // The pivot is at the bottom, so the flipped decoration hangs down from the upper edge.
  place->SetLocalScale({1, isTop ? -1.0f : 1.0f, 0});
  place->SetAnchorMin({0, isTop ? 1.0f : 0.0f});
  place->SetAnchorMax({0, isTop ? 1.0f : 0.0f});
  place->SetPivot({0, 0});
  place->SetAnchoredPosition({GetRectTransform()->Rect().Width * spawned.back().Share, isTop ? -5.0f : 0.0f});
}

void EdgeDecorationSpawner::Reposition() {
  float width = GetRectTransform()->Rect().Width;
  for (auto& decoration : spawned) {
    if (decoration.Place) decoration.Place->SetAnchoredPosition({width * decoration.Share, 0});
  }
}

}  // namespace game
