#pragma once

#include <fstream>

#include "framework/engine/engine.h"
#include "framework/install.h"
#include "menus/account/user_level_view.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/core/json.h"
#include "platform/core/pattern.h"
#include "platform/core/testing.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "support/chosen_systems.h"
#include "support/menu_world.h"
#include "ui/building/ui_tree.h"

namespace test {

/// Has a menu with the game's own texts and some of its systems. Records the events that would be sent to the server.
class ScreenTest : public testing::Test, private game::IEventListener {
 protected:
  using Object = platform::Ref<platform::GameObject>;
  struct Sent {
    std::string Name, Text;
    std::vector<game::EntityId> Targets;
  };

  /// Each name is that of a list of systems, or of one system.
  explicit ScreenTest(const std::set<std::string>& names)
      : World([&](game::IEngineService& engine) {
          InstallChosen(engine, names);
          engine.AddEventListener(*this);
        }) {
    const platform::TextPattern entry(R"re(^(\S+): \{text: "?(.*?)"?\}\s*(#.*)?$)re");
    std::ifstream table(std::filesystem::read_symlink("/proc/self/exe").parent_path() /
                        "content/config/localization/config.yml");
    for (std::string line; std::getline(table, line);) {
      if (const auto found = entry.Find(line)) World.SetText(found->Groups[1], found->Groups[2]);
    }
  }

  /// Builds an object completely before its behaviours wake.
  template <class Build>
  auto Add(Build build) {
    std::invoke_result_t<Build, platform::GameObject&> built;
    game::Ui::Child(*World.Canvas, "Screen", [&](platform::GameObject& screen) { built = build(screen); });
    World.Frame();
    return built;
  }

  /// Adds a component and sets its fields to these values.
  template <class T, class... Values>
  static T& Give(game::IEntity& entity, Values... values) {
    return entity.AddComponentOf<T>([&](T& component) { Fill(component, values...); });
  }
  /// Changes the fields of an existing component, like the server does.
  template <class T, class... Values>
  static void Change(game::IEntity& entity, Values... values) {
    const auto changed = std::make_shared<T>();
    Fill(*changed, values...);
    game::Internal(entity).ReplaceComponent(changed);
  }
  template <class E, class... Values>
  void Send(game::IEntity& target, Values... values) {
    E event;
    Fill(event, values...);
    World.Engine().ScheduleEvent(event, target);
  }

  game::IEntity& SignIn() {
    game::IEntity& user = World.Entity("user");
    Give<game::NameTextComponent>(user, "Marina");
    Give<game::CurrentUserComponent>(user);
    game::CurrentUser::SetEntity(user.Share());
    return user;
  }

  /// Returns the active object whose path ends with `path`.
  static Object Shown(std::string_view path) {
    for (const auto& place : platform::Object::FindObjectsOfType<platform::RectTransform>()) {
      std::string whole;
      for (platform::Ref<platform::Transform> at = place; at; at = at->Parent()) whole = "/" + at->Name() + whole;
      if (whole.ends_with("/" + std::string(path))) return place->GetGameObject();
    }
    return nullptr;
  }
  /// Returns the text without its markup.
  static std::string TextOf(std::string_view path) {
    const Object object = Shown(path);
    return object ? Plain(object->GetComponentInChildren<platform::Text>()->Content()) : "(not shown)";
  }
  static std::string Plain(std::string_view text) { return platform::TextPattern("<[^>]*>").Replace(text, ""); }
  static bool CanPress(std::string_view path) {
    return Shown(path)->GetComponent<platform::Selectable>()->IsInteractable();
  }
  void Click(std::string_view path) {
    World.Run(0.3f);
    if (!Shown(path)) throw platform::KeyNotFoundError(std::string(path));
    platform::Click(Shown(path));
    World.Run(0.3f);
  }
  void Enter(std::string_view path, std::string_view text) {
    Shown(path)->GetComponent<platform::InputField>()->SetText(text);
    World.Frame();
  }

  /// Returns the events that were sent since the last call.
  std::vector<Sent> TakeSent() { return std::exchange(sent, {}); }
  std::vector<std::string> TakeNames() {
    std::vector<std::string> names;
    for (const Sent& event : TakeSent()) names.push_back(event.Name);
    return names;
  }
  /// Returns the last sent event of this class.
  template <class E>
  E Last() const {
    E event;
    platform::FromJson(json.At(platform::ClassOf<E>().Name), event);
    return event;
  }

 private:
  template <class... Values>
  static void Fill(platform::Described& object, Values... values) {
    [[maybe_unused]] const auto fields = platform::FieldsOf(object);
    [[maybe_unused]] std::size_t index = 0;
    (Put(fields.at(index++), values), ...);
  }
  template <class Value>
  static void Put(const platform::FieldEntry& field, const Value& value) {
    if (field.Kind->Type == typeid(Value)) {
      if constexpr (!std::is_pointer_v<Value>) *static_cast<Value*>(field.Value) = value;
    } else if (!field.Kind->ReadText || !field.Kind->ReadText(field.Value, platform::ToText(value))) {
      throw platform::InvalidCastError(std::string(field.Name));
    }
  }

  void OnEvent(game::EcsEvent& event, std::span<game::IEntity* const> targets) override {
    if (!dynamic_cast<game::SharedMarker*>(&event)) return;
    sent.push_back({std::string(platform::ClassOf(event).Name), event.ToText(), {}});
    for (game::IEntity* target : targets) sent.back().Targets.push_back(target->Id());
    std::string& text = json[sent.back().Name] = "{";
    for (const platform::FieldEntry& field : platform::FieldsOf(event)) {
      text += platform::FormatText("{0}\"{1}\":{2}", text.size() > 1 ? "," : "", field.Name,
                                   platform::json::Write(*field.Kind, field.Value, false));
    }
    text += "}";
  }

  std::vector<Sent> sent;
  platform::OrderedMap<std::string, std::string> json;

 protected:
  MenuWorld World;  // last member, because it sends events until it is destroyed
};

}  // namespace test
