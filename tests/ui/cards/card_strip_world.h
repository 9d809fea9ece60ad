/*
 * Sets up a strip of cards in a widget world for tests. MakeStrip has to run first, as AddCards
 * and Names use the strip it creates, and it may be called again for another width.
 */
#pragma once

#include "ui/cards/card_strip.h"
#include "ui/cards/card_strip_contents.h"
#include "ui/widget_world.h"

/// A strip of cards with an entity of its own.
struct CardStrip : testing::Test {
  explicit CardStrip(const std::vector<std::string_view>& systems = {"CardStripSelectionSystem"}) : World(systems) {}

  WidgetWorld World;
  Ref<ReorderableCardStrip> Strip;
  // Not owned here, and null until MakeStrip has run.
  IEntity* Owner = nullptr;

  void MakeStrip(float width) {
    auto view = GameObject::Prefab("CardView", [](GameObject& object) {
      Ui::Fill(object);
      object.AddComponent<EntityBehaviour>();
      object.AddComponent<ListEntityContent>();
      Ui::Hidden(object, "Marker")->AddComponent<CardSelectionMarker>();
    });
    Strip = World.Make({width, 300}, [&](GameObject& object) {
      Ui::OwnEntity(object);
      return ReorderableCardStrip::Build(object, view->GetComponent<EntityBehaviour>());
    });
    Owner = WidgetTree::EntityAround(*Strip).get();
  }

  std::vector<IEntity*> AddCards(int count) {
    std::vector<IEntity*> entities;
    // Names count up from 0 in each call, which lets Names give one digit per card. The returned
    // pointers do not own the entities.
    for (int i = 0; i < count; ++i) Strip->AddCard(*entities.emplace_back(&World.Entity(std::to_string(i))));
    World.Frames(2);
    return entities;
  }

  std::string Names() const {
    std::string names;
    for (auto& entity : Strip->Entities())
      names += Strip->IsSelected(*entity) ? "[" + entity->Name() + "]" : entity->Name();
    return names;
  }
};
