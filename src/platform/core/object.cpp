/*
 * Keeps the objects of each game in a registry, from construction through search and copying to
 * the release of their memory. Destruction has stages: Destroy puts an object in a queue,
 * DestroyNow runs the callbacks, Bury marks the slot as dead, and Free deletes the memory once
 * nothing holds it. The slot links an object with its Refs and outlives it while Refs remain.
 * Callbacks can create and destroy further objects, so lists are taken out before they are walked,
 * and states are checked again after a callback.
 */
#include "platform/core/object.h"

#include <algorithm>

#include "platform/core/debug.h"
#include "platform/core/frame.h"
#include "platform/core/object_access.h"
#include "platform/core/per_run.h"

namespace platform {
namespace {

struct DeadObject {
  Object* Memory;
  int Loads;  // number of finished single-mode loads when the object died
};

}  // namespace

/// All objects of one game whose memory exists, by class. The class is known only after the constructor has ended, so
/// new objects wait in `Fresh` until the next search.
struct ObjectRegistry {
  // Each object knows its index in its list here or in ByClass, so that it can be removed without
  // a search.
  std::vector<Object*> Fresh;
  std::vector<std::vector<Object*>> ByClass;
  std::size_t Count = 0;

  // Still alive, waiting for Frame::DestroyDoomed.
  std::vector<Ref<Object>> Doomed;
  // Marked as dead, but with memory that Free has yet to release.
  std::vector<DeadObject> Dead;
  std::vector<ObjectSlot*> Unused;  // assets that no Ref points to
  int Loads = 0;
  // While this is set, assets without a Ref wait in `Unused` for Free instead of being deleted at
  // once.
  bool IsRunActive = false;
  bool IsOrphan = false;  // the game's RunState was destroyed: the last object also deletes the registry

  void Free();
};

namespace {

struct RegistryOfRun {
  // Allocated separately, because objects keep a reference to the registry and can outlive the
  // RunState.
  ObjectRegistry& Objects = *new ObjectRegistry;
  ~RegistryOfRun() {
    // Has to run before IsOrphan is set. Otherwise the last object that Free deletes would delete
    // the registry while Free is still using it.
    Objects.Free();
    Objects.IsOrphan = true;
    if (Objects.Count == 0) delete &Objects;
  }
};

ObjectRegistry& AllObjects() {
  static PerRunState<RegistryOfRun> registry;
  return registry->Objects;
}

std::int32_t NextId() {
  // Shared by all games. A higher number means a later construction, which FindObjects uses to
  // sort by age.
  static std::int32_t last = 0;
  return ++last;
}

}  // namespace

bool& ObjectAccess::IsRunActive() { return AllObjects().IsRunActive; }
bool ObjectAccess::IsMakingPrefab = false;

// The object stays bound to the game that is current now, even if another one is current when it
// dies.
Object::Object() : slot(new ObjectSlot{this, true, 0, 0, NextId()}), registry(AllObjects()) {
  ++registry.Count;
  placeAmongClass = static_cast<unsigned>(registry.Fresh.size());
  registry.Fresh.push_back(this);
  isContent = ObjectAccess::IsMakingPrefab;
}

Object::~Object() {
  // Uses the class noted by FindObjects, since the derived parts are already gone and can't be
  // asked for it.
  auto& list = isFiled ? registry.ByClass[exactClass->Index] : registry.Fresh;
  // Fills the gap with the last object of the list and corrects that object's index. This changes
  // the order of the list.
  list[placeAmongClass] = list.back();
  list[placeAmongClass]->placeAmongClass = placeAmongClass;
  list.pop_back();
  if (--registry.Count == 0 && registry.IsOrphan) delete &registry;
  slot->Memory = nullptr;
  slot->Alive = false;
  // If Refs remain, the slot stays without memory, and SlotUnused deletes it later.
  if (slot->Uses == 0) delete slot;
}

// Deletes what no Ref needs any more. A live asset goes at once, or through `Unused` during a run.
// Live scene objects stay, and dead objects wait for Free. An orphaned registry has no further
// call of Free, so there any object is deleted here, and its destructor deletes the slot.
void SlotUnused(ObjectSlot* slot) {
  if (!slot->Memory) return delete slot;
  ObjectRegistry& registry = slot->Memory->registry;  // the current game can be another one
  const bool isUnusedAsset = slot->Alive && slot->Memory->IsAsset();
  if (isUnusedAsset && registry.IsRunActive) {
    registry.Unused.push_back(slot);
  } else if (isUnusedAsset || registry.IsOrphan) {
    delete slot->Memory;
  }
}

std::string Object::ToText() const { return Name() + " (" + std::string(Class().Name) + ")"; }

Object* Object::CloneAsset() {
  auto* copy = static_cast<Object*>(Class().Create());
  CopyFields(*copy, *this);
  return copy;
}

std::vector<Object*> Object::FindObjects(const ClassInfo& type, Search search, bool first) {
  ObjectRegistry& registry = AllObjects();
  // Files the new objects under their classes before searching, as their constructors have ended
  // by now.
  if (registry.ByClass.size() < ClassCount()) registry.ByClass.resize(ClassCount());
  for (Object* object : registry.Fresh) {
    object->exactClass = &ClassOf(*object);
    object->isFiled = true;
    // ClassOf may have met a class for the first time, so the table can be too short again.
    if (object->exactClass->Index >= registry.ByClass.size()) registry.ByClass.resize(ClassCount());
    auto& list = registry.ByClass[object->exactClass->Index];
    object->placeAmongClass = static_cast<unsigned>(list.size());
    list.push_back(object);
  }
  registry.Fresh.clear();

  // Loaded accepts all that are alive, even assets and prefabs. Active asks whether the owner is
  // active in the hierarchy. The remaining mode leaves out objects whose root is a prefab. A
  // component is judged by its owner.
  auto isWanted = [&](Object* object) {
    if (!object->slot->Alive) return false;
    if (search == Search::Loaded) return true;
    if (object->IsAsset()) return false;
    auto* component = dynamic_cast<Component*>(object);
    GameObject& owner = component ? ObjectAccess::Owner(*component) : static_cast<GameObject&>(*object);
    if (search == Search::Active) return owner.ActiveInHierarchy();
    return !ObjectAccess::IsPrefab(ObjectAccess::Owner(*ObjectAccess::TransformOf(owner).Root()));
  };
  std::vector<Object*> found;
  for (unsigned index = 0; index < registry.ByClass.size(); ++index) {
    if (registry.ByClass[index].empty() || !ClassAt(index).Is(type)) continue;
    std::copy_if(registry.ByClass[index].begin(), registry.ByClass[index].end(), std::back_inserter(found), isWanted);
  }
  auto isOlder = [](Object* a, Object* b) { return a->slot->Id < b->slot->Id; };
  if (!first) {
    // Removal mixes up the lists, so the order of creation has to be restored from the ids.
    std::sort(found.begin(), found.end(), isOlder);
  } else if (!found.empty()) {
    found = {*std::min_element(found.begin(), found.end(), isOlder)};
  }
  return found;
}

std::size_t LiveObjects(const ClassInfo& type) {
  std::size_t count = 0;
  // Counts the new objects without filing them. Dead objects are included until their memory is
  // freed.
  for (Object* object : AllObjects().Fresh) count += ClassOf(*object).Is(type);
  for (unsigned index = 0; index < AllObjects().ByClass.size(); ++index) {
    if (!AllObjects().ByClass[index].empty() && ClassAt(index).Is(type)) count += AllObjects().ByClass[index].size();
  }
  return count;
}

void Object::Destroy(const Ref<Object>& object, float seconds) {
  if (!object) return;
  if (seconds > 0) {
    // The lambda holds a Ref, not a pointer, so the slot still exists when the time has come.
    ObjectAccess::CallAfter(seconds, [object] { Destroy(object); });
  } else {
    // Goes to the object's own game, which need not be the current one. Being queued twice does no
    // harm, as DestroyNow ignores dead objects.
    object->registry.Doomed.push_back(object);
  }
}

void Object::DestroyImmediate(const Ref<Object>& object) {
  if (object) ObjectAccess::DestroyNow(*object);
}

namespace {

// Memory stays, since Refs and running callbacks can still point to it. The number of loads tells
// Free how long a Ref may keep it.
void Bury(Object& object) {
  ObjectSlot* slot = SlotOf(&object);
  slot->Alive = false;
  AllObjects().Dead.push_back({&object, AllObjects().Loads});
}

void DestroyComponent(Component& component) {
  GameObject& owner = ObjectAccess::Owner(component);
  if (&component == &ObjectAccess::TransformOf(owner)) {
    Debug::LogError("A transform can only be destroyed with its game object", &component);
    return;
  }
  if (Behaviour* behaviour = ObjectAccess::AsBehaviour(component)) ObjectAccess::EndBehaviour(*behaviour);
  // Clears the flag before the call, so that a callback that destroys its component again does not
  // get a second call.
  if (std::exchange(ObjectAccess::Activated(component), false)) {
    Guarded(&component, [&] { ObjectAccess::CallDeactivated(component); });
  }
  if (!SlotOf(&component)->Alive) return;  // a callback of the component has destroyed it
  std::erase(ObjectAccess::Components(owner), &component);
  Bury(component);
}

/// Marks the tree below an object as dying and returns it; empty if everything in it was marked before.
std::vector<GameObject*> Doom(GameObject& root) {
  std::vector<GameObject*> tree = ObjectAccess::Tree(root);
  bool isKnown = true;
  // The exchange has to run for each object, so the loop does not stop at the first new one.
  for (GameObject* object : tree) isKnown &= std::exchange(ObjectAccess::IsDying(*object), true);
  return isKnown ? std::vector<GameObject*>() : tree;
}

void DestroyTree(GameObject& root) {
  if (ObjectAccess::IsDying(root)) return;                          // called by one of the tree's own callbacks
  for (auto tree = Doom(root); !tree.empty(); tree = Doom(root)) {  // callbacks can add more objects below it
    // Clears the flags of the whole tree before the first callback, so that callbacks find no part
    // of it still marked as awake.
    for (GameObject* object : tree) ObjectAccess::IsActivated(*object) = ObjectAccess::IsAwake(*object) = false;
    for (GameObject* object : tree) ObjectAccess::SwitchOff(*object);
    for (GameObject* object : tree) {
      // Counts by index and asks for the components anew, because a callback can change the list.
      for (std::size_t i = 0; i < object->Components().size(); ++i) {
        if (Behaviour* behaviour = ObjectAccess::AsBehaviour(*object->Components()[i]))
          ObjectAccess::EndBehaviour(*behaviour);
      }
    }
  }
  if (!SlotOf(&root)->Alive) return;  // a callback has destroyed the parent, and this object with it
  // Separates the tree from its parent before it is marked as dead. The tree is then read again,
  // as callbacks can have changed it.
  ObjectAccess::Detach(root);
  for (GameObject* object : ObjectAccess::Tree(root)) {
    for (Component* component : object->Components()) Bury(*component);
    Bury(*object);
  }
}

}  // namespace

void ObjectAccess::Supersede(Object& old, Object& replacement) {
  // Refs that pointed to the old object now lead to the replacement, because they hold the slot.
  // The old object gets the other slot, and Bury marks that one, so it has to come after the swap.
  std::swap(old.slot, replacement.slot);
  old.slot->Memory = &old;
  replacement.slot->Memory = &replacement;
  Bury(old);
}

void ObjectAccess::RequireOwnGame(const Object& object) {
  if (&object.registry != &AllObjects()) throw InvalidOperationError(object.ToText() + " belongs to another game");
}

void ObjectAccess::DestroyNow(Object& object) {
  // Makes repeated calls harmless, for example for an object that died with its parent earlier in
  // the same batch.
  if (!SlotOf(&object)->Alive) return;
  RequireOwnGame(object);
  if (auto* gameObject = dynamic_cast<GameObject*>(&object)) {
    DestroyTree(*gameObject);
  } else if (auto* component = dynamic_cast<Component*>(&object)) {
    DestroyComponent(*component);
  } else {
    Bury(object);
  }
}

bool Frame::IsRunActive() { return ObjectAccess::IsRunActive(); }

void Frame::DestroyDoomed() {
  auto& doomed = AllObjects().Doomed;
  while (!doomed.empty()) {  // includes objects that OnDestroy callbacks destroy
    // Takes the list out first, because callbacks add to `doomed` while the batch is walked.
    auto batch = std::exchange(doomed, {});
    for (auto& object : batch) Object::DestroyImmediate(object);
  }
}

void Frame::CleanUp() {
  DestroyDoomed();  // objects that the Awake of a new scene destroyed
  Guarded({}, [] { Ended().Invoke(); });
  FreeDead();
}

void Frame::FreeDead() {
  ObjectAccess::ForgetDisabled();
  AllObjects().Free();
}

void ObjectRegistry::Free() {
  for (bool again = true; again;) {  // freeing an object can release the last Ref to another one
    again = false;
    for (ObjectSlot* slot : std::exchange(Unused, {})) {
      // Skips an asset that got a new Ref since it was listed, or that has died. This also covers
      // a slot that was listed twice.
      if (slot->Uses > 0 || !slot->Memory || !slot->Alive) continue;
      slot->Alive = false;
      Dead.push_back({slot->Memory, Loads});
    }
    auto dead = std::exchange(Dead, {});
    for (DeadObject& each : dead) {
      ObjectSlot* slot = SlotOf(each.Memory);
      // A Hold keeps the memory without limit, a Ref until the next single-mode load. An object
      // that died at Loads 3 is kept by its Refs while Loads is 3, and freed when it is 4.
      bool isHeld = slot->Holds > 0 || (slot->Uses > 0 && Loads <= each.Loads);
      if (isHeld) {
        Dead.push_back(each);
      } else {
        delete each.Memory;
        // Another round follows only after something was deleted, so the loop ends even if held
        // objects remain.
        again = true;
      }
    }
  }
}

void CountSingleLoad() { ++AllObjects().Loads; }

void ObjectAccess::EndRun() {
  // The limit of three rounds ends the run even if callbacks create new objects each time.
  for (int round = 0; round < 3; ++round) {  // callbacks of dying objects can create new ones: destroy these as well
    for (GameObject* root : AllRoots()) DestroyNow(*root);
    Frame::DestroyDoomed();
  }
  DropPrefabs();
  ForgetCalls();
  ForgetScenes();
  CountSingleLoad();  // from now on only a Hold keeps memory, not a Ref
  Frame::FreeDead();
}

namespace {

/// Creates the tree of the copy. Does not copy fields or wake anything.
void CloneTree(GameObject& source, GameObject& copy, CloneTable& clones,
               std::vector<std::pair<Component*, Component*>>& pairs) {
  copy.HideFlags = source.HideFlags;
  copy.Layer = source.Layer;
  copy.Tag = source.Tag;
  copy.IsStatic = source.IsStatic;
  ObjectAccess::IsActive(copy) = source.ActiveSelf();
  clones.Copies[SlotOf(&source)] = SlotOf(&copy);
  for (Component* component : source.Components()) {
    Component* made;
    if (component == &ObjectAccess::TransformOf(source)) {
      // A new object comes with a plain Transform. One of a derived class has to replace it before
      // the copy is entered in the table.
      if (&component->Class() != &ClassOf<Transform>()) {
        ObjectAccess::ReplaceTransform(copy, static_cast<Transform*>(component->Class().Create()));
      }
      made = &ObjectAccess::TransformOf(copy);
    } else {
      made = static_cast<Component*>(component->Class().Create());
      ObjectAccess::Attach(copy, *made);
    }
    clones.Copies[SlotOf(component)] = SlotOf(made);
    // Collects the pairs for later: fields can refer to any object of the tree, so they are copied
    // when the table of copies is complete.
    pairs.push_back({component, made});
  }
  for (Transform* child : ObjectAccess::ChildrenOf(ObjectAccess::TransformOf(source))) {
    GameObject& original = ObjectAccess::Owner(*child);
    GameObject* copiedChild = ObjectAccess::NewObject(original.Name());
    ObjectAccess::TransformOf(*copiedChild).SetParent(&ObjectAccess::TransformOf(copy), false);
    CloneTree(original, *copiedChild, clones, pairs);
  }
}

}  // namespace

Object* Object::Clone(Object* source, const Placing& placing) {
  if (!source) throw ArgumentError("the object to instantiate is null");
  if (source->IsAsset()) {
    Object* copy = source->CloneAsset();
    copy->name = source->name + " (copy)";
    if (auto* data = dynamic_cast<DataAsset*>(copy)) data->OnLoaded();
    return copy;
  }
  auto* component = dynamic_cast<Component*>(source);
  // Copying a component copies its whole owner with all children. The component that matches the
  // source is returned.
  GameObject& original = component ? ObjectAccess::Owner(*component) : static_cast<GameObject&>(*source);

  Object* matching = nullptr;
  ObjectAccess::Build([&] {
    CloneTable clones;
    GameObject* copy = ObjectAccess::NewObject(original.Name() + " (copy)");
    ObjectAccess::Fill(*copy, [&] {
      std::vector<std::pair<Component*, Component*>> pairs;
      CloneTree(original, *copy, clones, pairs);
      for (auto& [from, to] : pairs) {
        CopyFields(*to, *from, clones);
        ObjectAccess::CopyState(*to, *from);
      }
    });
    // Looks up the copy of the source itself, which can be a component and not the root of the
    // copy.
    matching = clones.Aim(source->slot)->Memory;
    Transform& transform = ObjectAccess::TransformOf(*copy);
    if (placing.Parent) transform.SetParent(placing.Parent, placing.KeepWorldPose);
    if (placing.HasPose) {
      // A rotation of four zeros is no rotation at all and counts as not given.
      bool isUnset =
          placing.Rotation.X == 0 && placing.Rotation.Y == 0 && placing.Rotation.Z == 0 && placing.Rotation.W == 0;
      transform.SetPose(placing.Position, isUnset ? Quaternion::Identity : placing.Rotation);
    }
    ObjectAccess::WakeWhenBuilt(*copy);
  });
  return matching;
}

}  // namespace platform
