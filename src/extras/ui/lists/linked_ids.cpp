/*
 * Connects entities that name an id with the LinkSource whose entity has that id. Both orders of
 * arrival are handled: a new source looks through the existing links, and a new link looks through
 * the existing sources. On a match the source's Part is lent to the link's entity. A further
 * handler copies the icon, text and prices of an item into a query.
 */
#include "extras/ui/lists/linked_ids.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "ui/building/widget_tree.h"

namespace game {

REGISTER(LinkedIdComponent);
REGISTER(ExpectedIdComponent);
namespace {

class LinkedIdSystem : public EntityLookup {
 public:
  using SourceNode = NodeWith<LinkSource>;
  using LinkNode = NodeWith<LinkedIdComponent>;
  struct ItemNode : Node {
    Has<ItemIconComponent> Icon;
    Has<ItemTextComponent> Text;
    Has<PrimaryPriceComponent> Price;
  };

  LinkedIdSystem() {
    On<&LinkedIdSystem::AttachIfLinked>();
    On<&LinkedIdSystem::AttachOrRequest>();
    On<&LinkedIdSystem::CheckLink>();
    On<&LinkedIdSystem::AnswerQuery>();
  }

  void AttachIfLinked(ComponentAddedEvent&, SourceNode& source, Each<All<LinkNode>> link) {
    if (link->Its->Id == source.Entity->Id()) WidgetTree::Lend(source.Its->Part, *link->Entity);
  }

  void AttachOrRequest(ComponentAddedEvent&, LinkNode& link, Each<All<SourceNode>> source) {
    if (link.Its->Id == source->Entity->Id()) {
      WidgetTree::Lend(source->Its->Part, *link.Entity);
    } else {
      // This runs once per source: with three sources and one match, the other two still get the
      // request.
      ScheduleEvent(LinkedIdRequestEvent(link.Its->Id), *source->Entity);
    }
  }

  void CheckLink(ComponentAddedEvent&, NodeWith<ExpectedIdComponent>& link, Each<All<SourceNode>> source) {
    if (link.Its->Id != source->Entity->Id()) ScheduleEvent(LinkedIdMismatchEvent(link.Its->Id), *source->Entity);
  }

  void AnswerQuery(LinkedItemQuery& query, ItemNode& item) {
    Debug::Log("A link requests the data of its item");
    query.IconKey = item.Icon->Key;
    query.Name = item.Text->Name;
    query.Description = item.Text->Description;
    query.FullPrice = item.Price->FullPrice;
    query.Price = item.Price->Price;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LinkedIdSystem);

}  // namespace

}  // namespace game
