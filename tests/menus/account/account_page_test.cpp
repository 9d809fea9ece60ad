/*
 * Types into the account popups, presses their buttons and counts the events sent, to check when a
 * form may send. Pressing Send passes the text on and then blocks the form until FormReplyEvent
 * arrives; a text reported as taken is not sent at all. The fixture starts the login and form
 * systems by name and builds the popups anew for each test.
 */
#include "menus/account/account_page.h"

#include "account/login/form_reply.h"
#include "account/login/name_check.h"
#include "account/login/validated_input_field.h"
#include "menus/navigation/navigation_world.h"
#include "platform/ui/input_field.h"

namespace game {
namespace {

struct AccountForms : testing::Test, NavigationWorld {
  AccountForms()
      : NavigationWorld({"LoginInputCheckSystem", "LoginNoticeSystem", "LoginSubmitSystem", "FormPanelSystem",
                         "FormButtonSystem"}) {
    LoginForm rules;
    // With this pattern the plain texts of the tests are not held back by the second check.
    rules.SecondCheckPattern = LoginForm::Anything();
    With(rules);
    Make({1280, 720}, [](GameObject& object) {
      BuildAccountPopups(object);
      return 0;
    });
  }

  // Presses Send twice per round and replies only afterwards. The count is cumulative, so 1 and
  // then 2 mean that the second press was ignored and that the reply freed the form.
  template <class Popup>
  void ExpectOneMessagePerAnswer(std::string_view form, const char* message) {
    // The popup is still hidden, so the search has to include inactive objects.
    Canvas->GetComponentInChildren<Popup>(true)->Show();
    Pass(1);
    const std::string field = FormatText("{0}/Field", form), button = field + "/Send";
    for (int sent = 1; sent <= 2; ++sent) {
      Shown(field)->template GetComponent<InputField>()->SetText("123456");
      Push(button);
      Push(button);
      EXPECT_EQ(Count(message), sent) << form;
      Send(FormReplyEvent(), User);
    }
  }
};

TEST_F(AccountForms, FormSendsOnlyOneMessageUntilServerAnswers) {
  ExpectOneMessagePerAnswer<MailPopup>("Address", "TextSubmittedEvent");
  Canvas->GetComponentInChildren<MailPopup>()->Hide();
  ExpectOneMessagePerAnswer<CodePopup>("Code", "FieldSubmittedEvent");
}

TEST_F(AccountForms, AddressOfAnotherAccountCannotBeSent) {
  Canvas->GetComponentInChildren<MailPopup>(true)->Show();
  Pass(1);
  const auto address = Shown("Address/Field")->GetComponent<InputField>();
  address->SetText("fox@example.com");
  NameTakenEvent taken;
  taken.Text = "fox@example.com";
  Send(taken, User);
  Push("Address/Field/Send");
  EXPECT_EQ(Count("TextSubmittedEvent"), 0);
  address->SetText("owl@example.com");
  Push("Address/Field/Send");
  EXPECT_EQ(Count("TextSubmittedEvent"), 1);
  FormReplyEvent refusal;
  refusal.Success = false;
  Send(refusal, User);
  EXPECT_EQ(address->Text(), "owl@example.com") << "the player can correct the refused address";
  EXPECT_EQ(Count("InputAcceptedEvent"), 3) << "a new check of the address shows the reason";
}

}  // namespace
}  // namespace game
