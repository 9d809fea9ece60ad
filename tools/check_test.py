#!/usr/bin/env python3
"""Tests of tools/check: each case is a small project with the lines that must be refused."""
import re
import shutil
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

CHECK = Path(__file__).with_name('check')


def check(files, *options):
    """Runs the check on such a project, in which all headers are included. Returns the exit code and the output."""
    headers = (name.removeprefix('src/') for name in files if name.endswith('.h') and 'unused' not in name)
    files = {'bench/all.cpp': ''.join(f'#include "{header}"\n' for header in headers), **files}
    with tempfile.TemporaryDirectory() as folder:
        for name, text in files.items():
            path = Path(folder, name)
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_text(text)
        done = subprocess.run([sys.executable, CHECK, *options, folder], capture_output=True, text=True)
        assert not done.stderr, done.stderr
        return done.returncode, done.stdout


class Check(unittest.TestCase):
    def refuses(self, files, *places):
        """`places` has the start of each message, in order: "src/a.h:3: Horn::Volume". Unused headers are ignored."""
        code, output = check(files)
        lines = [line for line in output.splitlines() if 'the game does not use this header' not in line]
        self.assertEqual(len(lines), len(places), output)
        for line, place in zip(lines, places):
            self.assertTrue(line.startswith(place), f'{line}\nshould start with {place}')
        self.assertEqual(code, 1 if output else 0)

    def test_class_names_exist_once(self):
        self.refuses({
            'src/a/horn.h': 'namespace game {\nclass Horn;\nclass Horn final : public Base<int> {\n struct Node {};\n};\n}',
            'src/b/horn.h': 'namespace game {\n// class Horn {}\nauto text = R"(struct Horn {})" "struct Horn {";\n'
                            'template <class T>\nstruct Horn { struct Node {}; };\ntemplate <> struct Horn<int> {};\n'
                            'struct Lamp* Find(struct Lamp& lamp) { struct Horn {}; }\n}',
            'src/b/lamp.cpp': 'namespace game {\nnamespace {\nenum class Horn { A };\n}\nstruct Hidden {};\nstruct Lamp::Inner {};\n'
                              'struct Opaque {}; class Stranger {}; struct Recorder {};\n}',
            'src/b/lamp.h': 'namespace game { struct Opaque; struct Far { friend class Stranger; static struct Recorder* recorder; }; struct Lamp { struct Inner; }; }\nstruct Nowhere {};',
        }, 'src/b/horn.h:5: class Horn is also defined in src/a/horn.h:3', 'src/b/lamp.cpp:5: class Hidden is defined in a .cpp',
            'src/b/lamp.h:2: class Nowhere belongs in namespace')

    def test_headers_are_compiled(self):
        self.refuses({'src/a/horn.h': '', 'src/a/unused.h': ''}, 'src/a/unused.h:1: no file includes this header')

    def test_registered_classes_have_unique_names(self):
        local = 'namespace game {\nnamespace {\nstruct Lamp {};\nstruct Post {};\nREGISTER(Lamp);\n}\n}'
        self.refuses({'src/a/lamp.cpp': local, 'src/b/lamp.cpp': local}, 'src/b/lamp.cpp:5: Lamp is also registered in src/a/lamp.cpp:5')

    def test_test_programs_have_unique_class_names(self):
        self.refuses({
            'src/a/lamp.h': 'namespace game { struct Lamp {}; }',
            'tests/a/one_test.cpp': 'struct Lamp {};\nstruct Probe {};',
            'tests/a/two_test.cpp': '\nstruct Probe {};\nnamespace game { struct Lamp {}; }',
            'tests/b/one_test.cpp': 'struct Probe {};\nnamespace { struct Lamp {}; }',
        }, 'tests/a/two_test.cpp:2: class Probe', 'tests/a/two_test.cpp:3: class Lamp')

    def test_fields_are_listed(self):
        self.refuses({'src/a/horn.h': '''namespace game {
class Horn : public Part {
 public:
  explicit Horn(float volume) : Volume(volume), Names{"a", "b"} { int local; }
  Horn() : Volume{1} {}
  virtual float Loudness(int x = 3) const = 0;
  bool operator==(const Horn&) const = default;
  enum class Kind { Short, Long };
  struct Tone { float Pitch; };
  static constexpr int Limit = 3;
  static inline Injected<IInputService> Input;
  float Volume = 1, Pitch{2}, Missing = Half(3, 4);   // of a living horn; not: int Comment;
  std::map<std::string, std::vector<int>> Names = {{"a", {1, 2}}, {"b", {}}};
  std::function<void(int, float)> Done = [](int a, float b) { int local = a; };
  void (*Plain)(int) = nullptr;
  Ref<platform::Animator> Animator;
  std::function<void(Horn&)> AlsoMissing{};
  int Grid[3][4] = {}, Bits : 3;
  FIELDS(Part, Volume, Pitch,   // a comment, between
         Names, Done, Plain,
         /* and */ Animator, Grid, Bits, hidden)
  float RunTime = 0;
 private:
  float hidden;
};
struct Record { int A; int B; RECORD(A) };
struct Free { int A; };
}'''}, 'src/a/horn.h:12: Horn::Missing', 'src/a/horn.h:17: Horn::AlsoMissing',
            'src/a/horn.h:26: Record::B')

    def test_behaviours_have_a_list_of_fields(self):
        self.refuses({'src/a/horn.h': '''namespace game {
struct Horn : Behaviour { void Sound(); float Volume = 1; int Count; };
struct Lamp : Behaviour { FIELDS(Behaviour) int Flashes = 0; };
class Wheel : public Horn { int turns = 0; public: static int Made; void Turn(); private: float speed; };
class Door : public Behaviour {
 public:
  void Open();
  bool IsOpen = false;
};
struct Plain { int Value; };
}'''}, 'src/a/horn.h:2: Horn has no FIELDS, so its copies lose Volume', 'src/a/horn.h:8: Door')

    def test_event_methods_are_registered(self):
        self.refuses({
            'src/framework/system.h': 'namespace game { struct EcsEvent {}; struct EcsSystem { void Send(EcsEvent& event); }; '
                                      'struct EntityLookup : EcsSystem {}; }',
            'src/a/horn.h': '''namespace game {
struct HornEvent : EcsEvent {};
struct LoudHornEvent : HornEvent {};
class HornSystem : public EntityLookup {
 public:
  void Sound(HornEvent& event, VehicleNode& vehicle, Joined<TeamGroupComponent, NodeList<MateNode>> mates);
  void Forgotten(const LoudHornEvent& event,
                 VehicleNode& vehicle);
  void Late(HornEvent&);
  template <class E> void Refresh(E& event, VehicleNode& vehicle);
  void Mute(AnyOf<HornEvent, LoudHornEvent>);
  void Answer(AnyOf<When<HornEvent, VehicleNode>> cause, All<VehicleNode> all);
  using HornChange = AnyOf<When<HornEvent, VehicleNode>,
                           When<LoudHornEvent, VehicleNode>>;
  void Renew(HornChange change);
  void Retune(HornChange);
  void Helper(VehicleNode& vehicle, HornEvent& event);
  float Volume(HornEvent& event);
  void Told(HornEvent& event) override;
};
struct LoudHornSystem : HornSystem { void Shout(game::LoudHornEvent& event); };
struct Listener { void Hear(HornEvent& event); };
}''',
            'src/a/horn.cpp': 'HornSystem::HornSystem() {\n  On<&HornSystem::Sound>({.Pinned = true});\n  // On<&HornSystem::Forgotten>();\n'
                              '  OnLate<&game::HornSystem::Late>();\n  On<&HornSystem::Refresh<LoudHornEvent>>();\n  On<&HornSystem::Mute>();\n'
                              '  On<&HornSystem::Renew>();\n}\n'
                              'INSTALL("Horns", 500, LoudHornSystem);',
        }, 'src/a/horn.h:7: HornSystem::Forgotten', 'src/a/horn.h:12: HornSystem::Answer',
           'src/a/horn.h:16: HornSystem::Retune', 'src/a/horn.h:21: LoudHornSystem::Shout')

    def test_systems_are_in_a_list_of_their_folder(self):
        self.refuses({
            'src/app/start.cpp': 'void F() { for (auto list : {"Install", "RegisterSystems"}) Installers::Run("HudInstaller" + list); }\n'
                                 'void G() { Installers::Run("MenuScreensInstaller.Install"); }',
            'src/battle/horn.cpp': 'INSTALL("HudInstaller.Install", 500, HornSystem);\nINSTALL("MenuScreensInstaller.Install", 500, HornSystem);\n'
                                   'INSTALL("Horns", 500, HornSystem);',
            'src/battle/hud/horn.cpp': 'INSTALL("HudInstaller.Install", 500, HornSystem);\nINSTALL("HudInstaler.Install", 500, HornSystem);',
            'src/extras/horn.cpp': 'INSTALL("HudInstaller.RegisterSystems", 500, HornSystem);\nINSTALL("HudInstaller.RegisterSystem", 500, HornSystem);',
        }, 'src/battle/horn.cpp:1: the list HudInstaller.Install is for', 'src/battle/horn.cpp:2: the list MenuScreensInstaller.Install is for',
            'src/battle/hud/horn.cpp:2: the game never runs the list HudInstaler.Install: did you mean HudInstaller.Install?',
            'src/extras/horn.cpp:2: the game never runs the list HudInstaller.RegisterSystem: did')

    def test_systems_are_installed(self):
        systems = ''.join(f'struct {name}System : EntityLookup {{}};\n' for name in ('Horn', 'Long', 'Forgotten', 'ByHand', 'Quiet'))
        self.refuses({
            'src/framework/system.h': 'namespace game { struct EntityLookup : EcsSystem {};\n'
                                      'template <class E> struct MarkSystem : EntityLookup {}; }',
            'src/a/horn.h': f'namespace game {{\n{systems}struct LoudSystem : QuietSystem {{}};\n}}',
            'src/a/horn.cpp': 'namespace game {\nnamespace {\ntemplate <class E> struct EachSystem : EntityLookup {};\n'
                              'using EachHornSystem = EachSystem<HornEvent>;\n'
                              'void Register(IEngineService& engine) { engine.RegisterSystem<ByHandSystem>(); }\n}\n'
                              'INSTALL("Horns", 500, HornSystem);\nINSTALL("Horns", 500, EachHornSystem);\n'
                              'INSTALL("Horns",\n 500, LongSystem);\nINSTALL("Horns", 500, Register);\n// INSTALL("Horns", 500, ForgottenSystem);\n}',
        }, 'src/a/horn.h:4: ForgottenSystem never runs', 'src/a/horn.h:7: LoudSystem never runs')

    def test_systems_stay_in_their_folder(self):
        system = 'namespace game { class HornSystem : public EcsSystem { struct VehicleNode {}; }; }'
        self.refuses({
            'src/a/horn.h': system,
            'src/a/horn_events.h': 'namespace game { struct HornEvent : EcsEvent {}; }',
            'src/a/lamp.cpp': '#include "a/horn.h"',
            'src/b/lamp.cpp': '#include "a/horn_events.h"\n#include "a/horn.h"',
            'src/b/loud.h': '#include "a/horn.h"\nnamespace game { class LoudHornSystem : public HornSystem {}; }',
            'tests/b/lamp_test.cpp': '#include "a/horn.h"',
        }, 'src/b/lamp.cpp:2: HornSystem is a system of another folder')

    def test_components_of_nodes_are_added_somewhere(self):
        declared = {name: f'{name}Component' for name in (
            'Added Given Listed Alias Opposite Packed First Second Shared Unregistered Loaded Unloaded State Nested Configured Behaving Read '
            'Nowhere').split()}
        bases = {'Shared': ', SharedMarker', 'Unregistered': ', SharedMarker', 'Loaded': ', LoadedAssetComponent',
                 'Unloaded': ', LoadedAssetComponent', 'Behaving': ', Behaviour'}
        lines = '\n'.join(f'struct {name} : IComponent{bases.get(key, "")} {{}};' for key, name in declared.items())
        self.refuses({
            'src/framework/node.h': 'namespace game {\ntemplate <class T> struct NodeWith : Node { Has<T> Its; };\n'
                                    'template <class T> void HasComponentOf() { Find(ClassOf<T>()); }\n'
                                    'struct Behaviour : Object {};\nstruct LoadedAssetComponent : IComponent {};\n}',
            'src/a/horn.h': f'namespace game {{\n{lines}\n}}',
            'src/a/horn.cpp': 'namespace game {\nnamespace {\n'
                              'template <class T> void Give() { entity.AddComponentOf<T>(); }\n'
                              'template <int N, class... T> void GiveAll() { (Give<T>(), ...); }\n'
                              'template <class T> void Leave() { entity.AddComponentIfAbsent<typename T::Other>(); }\n'
                              'template <class T> void Request() { Load(ClassOf<T>()); }\n'
                              'template <class T> void Look() { HasComponentOf<T>(); }\n'
                              'struct Quiet : Node { Has<StateComponent> State; };\n'
                              'using Short = AliasComponent;\nstruct Low { using Other = OppositeComponent; };\n'
                              'struct HornTemplate { Declares<ConfiguredComponent> Horn; };\n'
                              'void F() { entity.AddComponentOf<game::AddedComponent>(); Give<GivenComponent>(); Leave<Low>();\n'
                              ' GiveAll<3, FirstComponent, SecondComponent>(); Add(std::make_shared<PackedComponent>()); Give<Short>();\n'
                              ' states.AddState<Quiet>(); states.AddState<NodeWith<NestedComponent>>(); Request<LoadedComponent>();\n'
                              ' Look<ReadComponent>(); Look<UnloadedComponent>(); entity.AddComponent<ListedComponent>(); }\n'
                              'REGISTER(SharedComponent);\n'
                              + ''.join(f'void Hear(NodeWith<{name}>& node);\n' for name in declared.values()) + '}\n}',
            'tests/a/horn_test.cpp': 'void F() { entity.AddComponentOf<NowhereComponent>(); }',
        }, 'src/a/horn.h:11: nodes need Unregistered', 'src/a/horn.h:11: the server can share Unregistered',
            *(f'src/a/horn.h:{line}: nodes need {name}' for line, (key, name) in enumerate(declared.items(), 2)
              if key in ('Unloaded', 'Read', 'Nowhere')))

    def test_prefabs_have_unique_names(self):
        self.refuses({
            'src/a/horn.cpp': 'void F() { GameObject::Prefab("Horn", &Build); GameObject::Prefab(name, &Build); }',
            'src/b/horn.cpp': '\nvoid F() { GameObject::Prefab(name, &Build); GameObject::Prefab("Horn", &Build); }',
        }, 'src/b/horn.cpp:2: prefab "Horn" is also defined in src/a/horn.cpp:1')

    def test_idle_option_lists_unused_parts(self):
        files = {
            'src/extras/bell.h': 'namespace game { struct WaitingEvent : EcsEvent {}; }',
            'src/a/horn.h': '''namespace game {
struct BaseEvent : EcsEvent { BaseEvent() {} };
struct SentEvent : BaseEvent { explicit SentEvent(int) {} };
struct HandledEvent : EcsEvent { HandledEvent(); };
struct StoredEvent : EcsEvent {};
struct FromServerEvent : EcsEvent {};
struct ToServerEvent : EcsEvent {};
struct ForgottenEvent : EcsEvent {};
struct RelayedEvent : EcsEvent {};
struct HornHolder : Object, IComponent {};
struct LampHolder : Object, IComponent {};
struct HolderNode : Node { Has<HornHolder> Horn; Has<LampHolder> Lamp; };
struct HornSystem : EcsSystem { void Hear(BaseEvent& event); void Handle(HandledEvent& event); void Answer(FromServerEvent& event); };
}''',
            'src/a/horn.cpp': 'HornSystem::HornSystem() { On<&HornSystem::Hear>(); On<&HornSystem::Handle>(); On<&HornSystem::Answer>(); }\n'
                              'REGISTER(FromServerEvent);\nREGISTER(ToServerEvent);\nREGISTER(ForgottenEvent);\nINSTALL("Battle", 1, HornSystem);\n'
                              'void F() { SentEvent event(3); auto kept = std::make_shared<StoredEvent>(); ClassOf<HandledEvent>(); Send(ToServerEvent{}); }',
            'src/extras/relay.h': 'namespace game { template <class E> void Tell() { E event(1); }\n'
                             'template <class E> struct Relay : EcsSystem { void Hear(E& event); }; }',
            'src/a/relay.cpp': 'void G() { object.AddComponent<LampHolder>(); Tell<RelayedEvent>(); Relay<RelayedEvent> relay; }',
            'tests/a/horn_test.cpp': 'void F() { HandledEvent event; }'}
        self.assertEqual(check(files), (0, ''))
        self.assertEqual(check(files, '--idle'), (
            0, 'Events that are never sent: ForgottenEvent, HandledEvent\nEvents that are never handled: ForgottenEvent, StoredEvent\n'
               'Behaviours that no prefab has: HornHolder\n'))

    def test_unused_headers_belong_to_the_extras(self):
        code, output = check({
            'src/extras/horn.h': '#include "ui/lamp.h"', 'src/ui/lamp.h': '', 'src/ui/post.h': '#include "ui/lamp.h"', 'src/ui/used.h': '',
            'src/ui/horn.cpp': '#include "ui/used.h"\n#include "extras/horn.h"\nINSTALL("Horns", 500, Sound);'})
        self.assertEqual((code, [line.split(' ')[0] for line in output.splitlines()]),
                         (1, ['src/ui/horn.cpp:2:', 'src/ui/lamp.h:1:', 'src/ui/post.h:1:']))

    def test_components_that_draw_nothing_are_refused(self):
        self.refuses({'src/a/lamp.cpp': '''namespace game {
void BuildDark(GameObject& lamp) {
  lamp.AddComponent<Animator>();
  lamp.AddComponent<MeshRenderer>();
  Ui::Add<Slider>(lamp, "Level");
}
void BuildLit(GameObject& lamp) {
  lamp.AddComponent<Animator>()->Controller = LampClips();
  lamp.AddComponent<MeshFilter>()->SetSharedMesh(Shape());
  lamp.AddComponent<MeshRenderer>();
}
Ref<Animator> Make(GameObject& lamp) { return lamp.AddComponent<Animator>(); }
}'''}, 'src/a/lamp.cpp:3: Animator', 'src/a/lamp.cpp:4: MeshRenderer', 'src/a/lamp.cpp:5: Slider')

    def test_layers_libraries_and_file_names_are_checked(self):
        self.refuses({
            'src/platform/core/a.h': '#include <string>\n#include "battle/a.h"\n#include <nlohmann/json.hpp>',
            'src/platform/core/json.cpp': '#include <nlohmann/json.hpp>\n#include <nlohmann/ordered_map.hpp>',
            'src/framework/a.h': '#include "platform/core/core.h"\n#include "platform/ui/text.h"\n#include "services/log.h"',
            'src/services/a.cpp': '#include <nlohmann/json.hpp>\nusing namespace platform;\nstd::thread worker;',
            'src/battle/a.h': 'namespace game {\nstruct Lamp : Object {};\nstruct Post { Lamp* Top; std::vector<Lamp*> All;\n'
                              ' Ref<Lamp> Held; std::function<void(Lamp*)> Told; int* Count; };\nREGISTER(Post);\n}',
            'src/services/log.h': 'namespace game {\nclass Log {};\nclass Lamp;\n}',
            'src/battle/utils.h': '// TODO: more',
            'src/battle/BigGun.h': '',
            'tests/battle/gun_tests.cpp': '',
        }, 'src/battle/BigGun.h:1: files', 'src/battle/a.h:3: Post::All', 'src/battle/a.h:3: Post::Top', 'src/battle/a.h:5: this line',
            'src/battle/utils.h:1: "utils"', 'src/battle/utils.h:1: no TODO', 'src/framework/a.h:2: framework', 'src/framework/a.h:3: services/log.h is in a higher layer',
            'src/platform/core/a.h:2: battle/a.h is in a higher layer', 'src/platform/core/a.h:3: nlohmann-json may only be included', 'src/services/a.cpp:1: nlohmann-json is wrapped',
            'src/services/a.cpp:2: game code uses', 'src/services/a.cpp:3: the game has one thread', 'src/services/log.h:1: declares Lamp of src/battle/a.h',
            'tests/battle/gun_tests.cpp:1: is never built')

    def test_folders_of_a_layer_have_an_order(self):
        self.refuses({
            'src/battle/input/a.cpp': '#include "battle/hud/a.h"\n#include "battle/rules.h"',
            'src/battle/hud/a.h': '#include "battle/input/b.h"',
            'src/battle/input/b.h': '',
            'src/battle/rules.h': '#include "battle/input/b.h"',
            'src/battle/radar/a.cpp': '',
            'src/framework/nodes/a.cpp': '#include "framework/engine/a.h"',
            'src/framework/engine/a.h': '',
        }, 'src/battle/input/a.cpp:1: battle/hud/a.h is in a later folder', 'src/battle/radar:1: is a new folder',
            'src/battle/rules.h:1: battle/input/b.h is in a later folder')

    def test_changed_files_are_read_again(self):
        with tempfile.TemporaryDirectory() as folder:
            horn = Path(folder, 'src/a/horn.cpp')
            for part in (horn.parent, Path(folder, 'build')):
                part.mkdir(parents=True)
            for text, found in (('', 0), ('// TODO', 1), ('// TODO', 1), ('', 0)):
                if not horn.exists() or horn.read_text() != text:
                    horn.write_text(text)
                done = subprocess.run([sys.executable, CHECK, folder], capture_output=True, text=True)
                self.assertEqual(done.stdout.count('no TODO'), found)
            Path(folder, 'build/checked').write_bytes(b'cbuiltins\nint\n(I1\nI2\nI3\ntR.')  # a type that has changed its arguments
            self.assertEqual(subprocess.run([sys.executable, CHECK, folder], capture_output=True, text=True).stderr, '')

    def test_the_example_of_the_readme_passes(self):
        root = CHECK.parent.parent
        files = re.findall(r'^`((?:src|tests)/\S+)`.*?^```cpp\n(.*?)^```', (root / 'README.md').read_text(), re.M | re.S)
        self.assertEqual([Path(name).name for name, _ in files], ['coffee_maker.h', 'coffee_maker.cpp', 'coffee_maker_test.cpp'])
        for name, _ in files:
            if Path(root, name).exists():
                self.fail(f'the project has its own {name}: rename the example in README.md')
        with tempfile.TemporaryDirectory() as folder:
            for top in ('src', 'tests', 'bench'):
                shutil.copytree(root / top, Path(folder, top))
            for name, text in files:
                Path(folder, name).write_text(text)
            done = subprocess.run([sys.executable, CHECK, folder], capture_output=True, text=True)
        self.assertEqual((done.returncode, done.stdout), (0, ''))


if __name__ == '__main__':
    unittest.main()
