/*
 * Translates English texts to German by looking them up in a fixed table, where the English text
 * itself is the key. Translated first asks IsGerman for the language that the client's session has
 * reported, and only then lets InGerman search the table. A missing session, another language or
 * an unknown text all lead to the English text, so a caller always gets something to show. Nothing
 * is remembered between calls: the language is read anew each time, and texts returned earlier do
 * not change with it.
 */
#include "practice/practice_words.h"

#include <algorithm>

#include "menus/account/account_page.h"
#include "practice/practice_player.h"

namespace game {
namespace {

// Keys must match the English text exactly, with capitals and full stops: "Crate" and "Crates"
// need an entry each. Texts with {0} are looked up before their values are filled in, since "Play
// 3 battles" would not be found. The caller translates "Play {0} {1}" and "battles" separately,
// and gets "Spiele 3 Gefechte" after formatting. Entries that are the same in both languages, such
// as "Sand", still matter, because HasGerman would return false without them. The views refer to
// string literals; an entry made from a temporary string would dangle.
const std::map<std::string_view, std::string_view> german{
    // items
    {"Light hull", "Leichte Wanne"},
    {"Medium hull", "Mittlere Wanne"},
    {"Heavy hull", "Schwere Wanne"},
    {"Siege hull", "Belagerungswanne"},
    {"Light gun", "Leichte Kanone"},
    {"Heavy gun", "Schwere Kanone"},
    {"Shotgun", "Schrotkanone"},
    {"Flame thrower", "Flammenwerfer"},
    {"Arc gun", "Blitzkanone"},
    {"Launcher", "Granatwerfer"},
    {"Surge gun", "Stoßkanone"},
    {"Repeater", "Repetierkanone"},
    {"Two shells. Best at close range.", "Zwei Geschosse. Am besten aus der Nähe."},
    {"Burns everyone close by.", "Verbrennt alle, die nahe stehen."},
    {"Lightning that stays on its target, and fades with its charge.",
     "Ein Blitz, der auf seinem Ziel bleibt und mit der Ladung nachlässt."},
    {"Shells bounce off walls, and burst on vehicles. Two keys tilt the gun.",
     "Granaten prallen von Mauern ab und platzen an Fahrzeugen. Zwei Tasten neigen das Rohr."},
    {"Charges for each shot. Let go of the trigger after it.",
     "Lädt sich für jeden Schuss auf. Lass danach den Abzug los."},
    {"Three shots. Hold the trigger for each of them.", "Drei Schüsse. Halte für jeden den Abzug gedrückt."},
    {"Sand", "Sand"},
    {"Forest", "Wald"},
    {"Prism", "Prisma"},
    {"Like the hull", "Wie die Wanne"},
    {"Tracers", "Leuchtspur"},
    {"Crate", "Kiste"},
    {"Crates", "Kisten"},
    {"Plate", "Platte"},
    {"Loader", "Lader"},
    {"Field repair", "Feldreparatur"},
    {"Rapid fire", "Schnellfeuer"},
    {"Shield", "Schild"},
    {"Mine", "Mine"},
    {"Jump", "Sprung"},
    {"Blast", "Druckwelle"},
    {"Drone", "Drohne"},
    {"Camouflage", "Tarnung"},
    {"Double points", "Doppelte Punkte"},
    {"A wall of light that stops shots.", "Eine Wand aus Licht, die Schüsse aufhält."},
    {"Lies behind you until an enemy drives on it.", "Liegt hinter dir, bis ein Gegner darüberfährt."},
    {"Lifts you off the ground.", "Hebt dich vom Boden ab."},
    {"Pushes away all enemies around you.", "Stößt alle Gegner um dich weg."},
    {"Flies with you, and shoots at the nearest enemy.", "Fliegt mit dir und schießt auf den nächsten Gegner."},
    {"Hides you from your enemies.", "Verbirgt dich vor deinen Gegnern."},
    {"Lasts longer", "Hält länger"},
    {"Stronger blast", "Stärkere Druckwelle"},
    {"Higher jumps", "Höhere Sprünge"},
    {"Flies longer", "Fliegt länger"},
    {"Withstands nearly everything.", "Hält fast alles aus."},
    {"Fires half a second after the trigger, and hurts everyone around its target.",
     "Schießt eine halbe Sekunde nach dem Abzug und trifft auch alle neben dem Ziel."},
    {"Hard to see among trees.", "Zwischen Bäumen kaum zu sehen."},
    {"Coins", "Münzen"},
    {"Coins and points for your modules.", "Münzen und Punkte für deine Module."},
    {"Thicker steel in front.", "Dickerer Stahl an der Front."},
    {"Brings the next shell sooner.", "Bringt das nächste Geschoss schneller."},
    {"Repairs the hull in a battle.", "Repariert die Wanne im Gefecht."},
    {"Some shots without a pause.", "Einige Schüsse ohne Pause."},
    {"Doubles the points of your next battle.", "Verdoppelt die Punkte deines nächsten Gefechts."},
    {"Less damage from hits", "Weniger Schaden durch Treffer"},
    {"Faster reloading", "Schnelleres Nachladen"},
    {"More health with each use", "Mehr Leben bei jedem Einsatz"},
    {"Carries the weapon", "Trägt die Waffe"},
    {"Turns on the hull", "Dreht sich auf der Wanne"},
    {"Armour", "Panzerung"},
    {"Damage", "Schaden"},
    {"Speed", "Tempo"},
    {"Reload", "Nachladen"},
    {"Level", "Stufe"},
    {"Points", "Punkte"},
    {"Scout", "Späher"},
    {"Guard", "Wächter"},
    {"The crate is yours", "Die Kiste gehört dir"},
    // tasks, the season and the competition
    {"Play {0} {1}", "Spiele {0} {1}"},
    {"battles", "Gefechte"},
    {"battle", "Gefecht"},
    {"Destroy {0} {1}", "Zerstöre {0} {1}"},
    {"vehicles", "Fahrzeuge"},
    {"vehicle", "Fahrzeug"},
    {"Silver", "Silber"},
    {"Blue", "Blau"},
    {"Red", "Rot"},
    {"5 crates", "5 Kisten"},
    {"Paint", "Lack"},
    {"Weapon", "Waffe"},
    {"You have it: coins instead", "Hast du schon: dafür Münzen"},
    // maps, modes and hints
    {"Practice ground", "Übungsplatz"},
    {"3 against 3", "3 gegen 3"},
    {"6 against 6", "6 gegen 6"},
    {"Flags", "Flaggen"},
    {"Control points", "Kontrollpunkte"},
    {"Free for all", "Jeder gegen jeden"},
    {"Last one standing", "Der Letzte gewinnt"},
    {"Bring their flag to yours three times to win", "Holt ihre Flagge dreimal zu eurer"},
    {"Hold control points: the first side with 100 points wins",
     "Haltet Kontrollpunkte: Wer zuerst 100 Punkte hat, gewinnt"},
    {"Free for all: the first with ten kills wins", "Jeder gegen jeden: Wer zuerst zehn Abschüsse hat, gewinnt"},
    {"Destroyed. Others fight on", "Zerstört. Andere kämpfen weiter"},
    {"We hold all control points", "Wir halten alle Kontrollpunkte"},
    {"They hold all control points", "Sie halten alle Kontrollpunkte"},
    {"Two are left", "Zwei sind übrig"},
    {"You have one life: the last one wins", "Du hast ein Leben: Der Letzte gewinnt"},
    {"A supply crate is coming down", "Eine Versorgungskiste kommt herunter"},
    {"Extra time: the next flag wins", "Verlängerung: Die nächste Flagge gewinnt"},
    {"Walls give cover.", "Mauern geben Deckung."},
    {"Each hit brings points.", "Jeder Treffer bringt Punkte."},
    {"Supply crates repair you and recharge your modules.",
     "Versorgungskisten reparieren dich und laden deine Module."},
    {"Red barrels burn whoever drives into them.", "Rote Fässer verbrennen, wer sie anfährt."},
    {"Practice is free", "Üben kostet nichts"},
    {"Nothing is lost here: try each vehicle against moving targets.",
     "Hier geht nichts verloren: Probier jedes Fahrzeug gegen fahrende Ziele aus."},
    {"It can take a lot of hits, but turns slowly.", "Sie hält viel aus, dreht sich aber langsam."},
    {"Cheaper than usual.", "Billiger als sonst."},
    {"Starter pack", "Starterpaket"},
    {"500 gems, once", "500 Edelsteine, einmalig"},
    {"Collection", "Sammlung"},
    {"New in the store", "Neu im Laden"},
    {"Free gems in the store", "Edelsteine geschenkt"},
    {"Stronger hulls", "Stärkere Wannen"},
    {"Practice money", "Spielgeld"},
    {"Practice card 4111 1111 1111 1111", "Übungskarte 4111 1111 1111 1111"},
    {"Germany", "Deutschland"},
    {"France", "Frankreich"},
    {"Great Britain", "Großbritannien"},
    {"Welcome", "Willkommen"},
    {"Who wants a battle?", "Wer will ein Gefecht?"},
    {"In a minute", "Gleich"},
    {"Hello!", "Hallo!"},
    {"I am away", "Ich bin nicht da"},
    {"Come into my party!", "Komm in meine Gruppe!"},
    {"Come into my room!", "Komm in meinen Raum!"},
    {"Let's play: {0}", "Lasst uns spielen: {0}"},
    {"This player is not online", "Dieser Spieler ist nicht online"},
    {"Nobody of this name is here", "Niemand mit diesem Namen ist da"},
    {"Your code", "Dein Code"},
    {"Player", "Spieler"},
    {"day", "Tag"},  // as in "in 7 days"
    {"days", "Tagen"},
    {"Your last battle", "Dein letztes Gefecht"},
    {"No battle yet", "Noch kein Gefecht"},
    {"Your savings group", "Deine Spargruppe"},
    {"Battles bring cells. Once all members have ten, you get a crate.",
     "Gefechte bringen Zellen. Haben alle Mitglieder zehn, bekommst du eine Kiste."}};

// Compares the whole tag, so "de" counts as German, but "DE" or "de-AT" would not. The session
// entity or its language component can be absent, for instance before the client has told its
// language; the answer is then false, and texts stay English.
bool IsGerman(const ServerClient& client) {
  const ServerEntity* session = client.Find(PracticePlayer::SessionId);
  const auto* told = session ? session->TryGetComponentOf<LanguageTagComponent>() : nullptr;
  return told && told->Language == "de";
}

/// Translates a text. Unknown texts stay English.
std::string InGerman(std::string_view text) {
  // Without a bracket, find returns npos, which min turns into the length of the text. The whole
  // text is then the key, and the rest is empty; substr would throw if it began at npos. In
  // "Reload (0.25 s)" the bracket is at 6, so the key is "Reload" and the rest " (0.25 s)". The
  // first " (" counts, therefore a key in the table must not contain one: it could never be found
  // here.
  const std::size_t bracket = std::min(text.find(" ("), text.size());  // a number follows
  const auto known = german.find(text.substr(0, bracket));
  // The text comes back whole, with its bracket, and a decimal point in it stays a point. An empty
  // text also ends here, as the table has no empty key.
  if (known == german.end()) return std::string(text);
  // German writes decimals with a comma, so "Reload (0.25 s)" becomes "Nachladen (0,25 s)". Every
  // full stop in the rest is replaced, not just those between digits, and words in the brackets
  // are not translated. Full stops before the bracket belong to the key and are not touched.
  return std::string(known->second) + ReplaceAll(text.substr(bracket), ".", ",");
}

}  // namespace

// The result is a string of its own in both cases, so `text` need not outlive the call.
std::string PracticeWords::Translated(const ServerClient& client, std::string_view text) {
  return IsGerman(client) ? InGerman(text) : std::string(text);
}

bool PracticeWords::HasGerman(std::string_view text) { return german.contains(text); }

}  // namespace game
