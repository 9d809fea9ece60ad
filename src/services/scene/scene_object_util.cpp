/*
 * Removes and attaches scene objects, loads scenes with a log entry, logs calling methods and
 * fills fields from a config node. The ways to remove children all end in Discard, which takes an
 * object out of the hierarchy at once and leaves its destruction to the engine.
 */
#include "services/scene/scene_object_util.h"

#include "framework/needs/log.h"

namespace game {
namespace {

ILog& Logger() {
  static ILog& log = Log::LoggerOf<SceneObjectUtil>();
  return log;
}

}  // namespace

void SceneObjectUtil::Discard(const Ref<GameObject>& object) {
  if (!object) return;
  // Deactivates the object first, because it would become active when it leaves a hidden parent.
  object->SetActive(false);
  object->GetTransform()->SetParent({}, false);  // the parent may refill its list in this frame and count its children
  Object::Destroy(object);
}

// Every object has a Transform, so this filter lets all children through.
void SceneObjectUtil::DestroyChildren(const Ref<Transform>& parent) { DestroyChildrenWith<Transform>(parent); }

void SceneObjectUtil::AttachAndReset(const Ref<Transform>& child, const Ref<Transform>& parent) {
  // The parent is set first, because the local position and rotation below are relative to it. The
  // local scale is not reset.
  child->SetParent(parent);
  child->SetLocalPosition({});
  child->SetLocalRotation(Quaternion::Identity);
}

std::string SceneObjectUtil::HierarchyPath(const Ref<GameObject>& object) {
  std::string path = "/" + object->Name();
  // Climbs from the object to the root and puts each name in front, so the root ends up first. An
  // object without a parent gives just "/Name".
  for (Ref<Transform> place = object->GetTransform()->Parent(); place; place = place->Parent()) {
    path = "/" + place->Name() + path;
  }
  return path;
}

// The first parameter is unnamed because nothing here uses it.
void SceneObjectUtil::LoadSceneLogged(const Ref<Object>&, const std::string& name, bool additive) {
  Logger().Info(FormatText("Loading the scene {0}", name));
  SceneManager::LoadScene(name, additive ? LoadSceneMode::Additive : LoadSceneMode::Single);
}

std::shared_ptr<AsyncOperation> SceneObjectUtil::LoadSceneAsyncLogged(const Ref<Object>&, const std::string& name,
                                                                      LoadSceneMode mode) {
  Logger().Info(FormatText("Loading the scene {0} in the background", name));
  return SceneManager::LoadSceneAsync(name, mode);
}

void SceneObjectUtil::WriteCaller(const std::source_location& caller, const std::string& first,
                                  const std::string& second) {
  // Turns "void game::Popup::Hide(int)" into class and method: "Popup", "Hide".
  std::string_view name = caller.function_name();
  constexpr std::string_view unnamed = "(anonymous namespace)::";  // as clang writes it
  // This must come before the cut at the first '(', since the marker contains one itself and the
  // method name would be lost. What stays is the text after the last marker.
  if (const std::size_t end = name.rfind(unnamed); end != std::string_view::npos)
    name = name.substr(end + unnamed.size());
  // Drops the parameters first, because they can contain spaces and "::" that the searches from
  // the end would find. This leaves "void game::Popup::Hide".
  name = name.substr(0, name.find('('));
  // Drops the return type. Without a space, rfind gives npos, and adding 1 wraps it to 0, so the
  // whole name stays.
  name = name.substr(name.rfind(' ') + 1);
  const std::size_t method = name.rfind("::");
  std::string_view type = method == std::string_view::npos ? std::string_view() : name.substr(0, method);
  // Keeps only the innermost scope: "game::Popup" becomes "Popup". A function without any scope
  // has an empty type.
  if (const std::size_t scope = type.rfind("::"); scope != std::string_view::npos) type = type.substr(scope + 2);
  // The type was taken out above, because `method` is a position in the uncut name.
  if (method != std::string_view::npos) name = name.substr(method + 2);
  Debug::Log(FormatText("Frame {0}: {1}.{2}: {3}, {4}", Time::FrameCount(), type, name, first, second));
}

void SceneObjectUtil::ApplyProperties(Described& target, IConfigNode& node, std::string (*naming)(std::string_view)) {
  for (const FieldEntry& field : FieldsOf(target)) {
    std::string key = naming(field.Name);
    // A missing key is normal and leaves the field as it is, without a log entry.
    if (!node.HasKey(key)) continue;
    // Caught for each field, so that one value that does not fit does not stop the fields after
    // it.
    try {
      node.ReadField(key, *field.Kind, field.Value);
    } catch (const Error& error) {
      Debug::Log(FormatText("{0}.{1} keeps its value: {2}", ClassOf(target).Name, field.Name, error.Message()));
    }
  }
}

}  // namespace game
