/*
 * Checks which objects and components a search or a message reaches, and in which order. The
 * fixture builds one small tree with an inactive branch, and the tests compare the names found
 * with the expected sequence. Bells write each message they receive to the shared list rung, and
 * their React callback can change the tree while a message is still on its way.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

struct Ring {
  int Times;
};
std::vector<std::string> rung;

struct IBell {
  virtual ~IBell() = default;
};
struct Bell : Behaviour, IBell, Receives<Ring> {
  std::function<void()> React;
  void On(const Ring& ring) override {
    // Written before React runs, so a bell that destroys its own object is still recorded.
    rung.push_back(Name() + std::to_string(ring.Times));
    if (React) React();
  }
};
// Being a Bell too, it is also found by searches for Bell and IBell.
struct LoudBell : Bell {};

/// Creates "house" with the children "off" (inactive) and "cellar". The child of "off" is "attic", that of "cellar" is
/// "door". Each object has a bell.
struct SearchTest : testing::Test {
  SearchTest() {
    rung.clear();
    auto place = [](const char* name, Ref<GameObject>& object, auto more) {
      // The name and the nested builder are copied, but the Ref is captured by reference: it is a
      // member of the fixture and gets its value when the object is set up.
      return [=, &object](GameObject& o) {
        object = o;
        o.AddComponent<Bell>();
        more(o);
      };
    };
    auto nothing = [](GameObject&) {};
    GameObject::Create("house", place("house", house, [&](GameObject& o) {
                         o.Child("off", place("off", off, [&](GameObject& inactive) {
                                   inactive.Child("attic", place("attic", attic, nothing));
                                   // "attic" is not switched off itself. It is inactive because
                                   // its parent is.
                                   inactive.SetActive(false);
                                 }));
                         o.Child("cellar", place("cellar", cellar, [&](GameObject& c) {
                                   c.Child("door", place("door", door, nothing));
                                 }));
                       }));
  }
  template <class T>
  static std::string Names(const std::vector<Ref<T>>& found) {
    std::string names;
    // IBell is not an Object, so the name is reached by a cast across the class hierarchy. The
    // cast throws if the component is no Object.
    for (auto& each : found) names += dynamic_cast<Object&>(*each).Name() + " ";
    return names;
  }
  Runtime runtime;
  Ref<GameObject> house, off, attic, cellar, door;
};

}  // namespace

TEST_F(SearchTest, ComponentsAreFoundInTheirTree) {
  cellar->GetComponent<Bell>()->SetEnabled(false);  // disabled components are found, too
  // The order is depth first: a parent before its children, and siblings in the order of creation.
  // "off" hides its whole branch.
  EXPECT_EQ(Names(house->GetComponentsInChildren<Bell>()), "house cellar door ");
  // The argument true includes inactive objects. Interfaces can be searched for like classes.
  EXPECT_EQ(Names(house->GetComponentsInChildren<IBell>(true)), "house off attic cellar door ");
  EXPECT_EQ(Names(attic->GetComponentsInChildren<Bell>()), "")
      << "a search that starts at an inactive object finds nothing";
  EXPECT_EQ(Names(attic->GetComponentsInChildren<Bell>(true)), "attic ");
  EXPECT_EQ(Names(door->GetComponentsInParent<Bell>()), "door cellar house ");
  // "attic" itself is skipped as well, since it is inactive through "off".
  EXPECT_EQ(Names(attic->GetComponentsInParent<Bell>()), "house ") << "inactive parents are skipped";
  EXPECT_TRUE(attic->GetComponent<Bell>()) << "components on the same object are found, even if it is inactive";
  EXPECT_FALSE(house->GetComponentInChildren<LoudBell>(true));
  door->AddComponent<LoudBell>();
  EXPECT_EQ(house->GetComponentInChildren<LoudBell>()->GetGameObject(), door);
  // The plain Bell and the LoudBell both count.
  EXPECT_EQ(door->GetComponents<Bell>().size(), 2u);
}

TEST_F(SearchTest, ObjectsAreFoundByClassNameAndTag) {
  EXPECT_EQ(Names(Object::FindObjectsOfType<Bell>()), "house cellar door ");
  EXPECT_EQ(Names(Object::FindObjectsOfType<IBell>(true)), "house off attic cellar door ");
  // Of several matches the first in tree order is returned, which is the root.
  EXPECT_EQ(Object::FindObjectOfType<Bell>()->GetGameObject(), house);
  EXPECT_EQ(GameObject::Find("door"), door);
  EXPECT_FALSE(GameObject::Find("attic"));
  attic->Tag = cellar->Tag = door->Tag = "Way";
  // "attic" comes first in the tree and has the tag too, but is passed over as inactive.
  EXPECT_EQ(GameObject::FindWithTag("Way"), cellar);
  EXPECT_EQ(Names(GameObject::FindGameObjectsWithTag("Way")), "cellar door ");
  EXPECT_EQ(house->GetTransform()->Find("cellar/door"), door->GetTransform());
  EXPECT_EQ(house->GetTransform()->Find("off/attic"), attic->GetTransform()) << "inactive children are found, too";
  EXPECT_FALSE(house->GetTransform()->Find("door")) << "a name only finds direct children";
}

TEST_F(SearchTest, MessagesReachActiveObjects) {
  auto take = [] { return std::exchange(rung, {}); };
  using Rung = std::vector<std::string>;
  cellar->GetComponent<Bell>()->SetEnabled(false);
  house->Send(Ring{1});
  EXPECT_EQ(take(), Rung{"house1"});
  house->SendDownwards(Ring{2});
  // The bell of "cellar" is disabled and still rings: what counts is that its object is active.
  EXPECT_EQ(take(), (Rung{"house2", "cellar2", "door2"}));
  // Upwards, the sender comes first and the root last.
  door->SendUpwards(Ring{3});
  EXPECT_EQ(take(), (Rung{"door3", "cellar3", "house3"}));
  attic->Send(Ring{4});
  EXPECT_EQ(take(), Rung());
  test::ExpectErrors(1);
  // An inactive sender reaches nobody, and with Required that is logged as an error.
  attic->Send(Ring{4}, Receiver::Required);

  // This also deactivates "door", the child of "cellar", but "door" has rung by then, and the
  // message still goes on to "house".
  door->GetComponent<Bell>()->React = [&] { cellar->SetActive(false); };
  door->SendUpwards(Ring{5});
  EXPECT_EQ(take(), (Rung{"door5", "house5"})) << "the first receiver has deactivated the second";
  cellar->SetActive(true);
  // Harder than the case before: the sender "door" is destroyed with its parent while its own bell
  // is handling the message. Delivery must survive this and still reach "house".
  door->GetComponent<Bell>()->React = [&] { Object::DestroyImmediate(cellar); };
  door->SendUpwards(Ring{6});
  EXPECT_EQ(take(), (Rung{"door6", "house6"}));
}
