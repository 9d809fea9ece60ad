/*
 * Keeps a sound source outside the scene, below a root object that is created on demand and
 * survives scene changes. Start or an earlier Replay creates the source, and later calls reuse it.
 */
#include "ui/animation/persistent_sound.h"

#include "services/scene/scene_object_util.h"

namespace game {

static PerRun<Ref<Transform>> root;

Ref<Transform> PersistentRoot::Get() {
  if (!*root) {
    Ref<GameObject> object = GameObject::Create("Persistent");
    Object::DontDestroyOnLoad(object);
    root = object->GetTransform();
  }
  return root;
}

void PersistentSound::EnsureSource() {
  if (Source) return;
  Source = Instantiate(SourcePrefab);
  SceneObjectUtil::AttachAndReset(Source->GetTransform(), PersistentRoot::Get());
  Source->SetName(Name() + " " + NameSuffix());
  Source->Clip = Clip;
}
void PersistentSound::Replay() {
  EnsureSource();
  Source->Stop();
  Source->Play();
}

void PersistentSound::Start() {
  destroyWithOwner = true;
  EnsureSource();
}
// A scene change does not remove the source, so it is destroyed here, except when the application
// quits.
void PersistentSound::OnDestroy() {
  if (destroyWithOwner && Source) Destroy(Source->GetGameObject());
}

}  // namespace game
