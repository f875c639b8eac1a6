/*
 * Tests how object templates are read from XML, copied into the scene and loaded as packaged
 * resources or from bundles. A test component writes down what it finds when it is created, which
 * lets the tests see that fields and references are set before that moment. Templates stay outside
 * the scene, and a copy redirects references within its own tree while it shares assets and
 * outside objects. The loading tests count reported failures and warnings to find out how often a
 * file was really read.
 */
#include "engine/assets/object_template.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/text/base64.h"
#include "engine/assets/packaged_resources.h"
#include "engine/assets/texture.h"
#include "engine/bundles/bundle.h"
#include "engine/bundles/bundle_packer.h"
#include "engine/motion/clip_player.h"
#include "engine/platform/bridge.h"
#include "engine/scene/scene.h"
#include "reflection/access/reflection_util.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

// Has one field for each kind of value a template can carry: a number, references into the tree,
// an array, a list, an asset and a reference to itself.
struct Soldier final : Component {
  int32_t hp = 0;
  Ref<Transform> target;
  Ref<Array<Ref<SceneObject>>> parts;
  Ref<ArrayList<int32_t>> gates;
  Ref<Texture> icon;
  Ref<Soldier> self;
  std::string seen;

  void Hear(const std::string& text) { seen = text; }
  std::vector<const Type*> Requires() const override { return {&TypeOf<Body>()}; }
  // The text joins the name of the target and hp, so "Head3" proves that both were set before
  // creation.
  void OnCreate() override { seen = target ? target->Name() + std::to_string(hp) : ""; }

  QUARN_DESCRIBED(Soldier);
};

// The field seen is not described, so neither a template nor a copy can fill it, and its content
// comes from the component's own calls. Hear is described so that a message can reach it by name.
QUARN_DESCRIBE(Soldier) {
  d.Class("Tests.Soldier", Base<Component>);
  QUARN_FIELD(hp);
  QUARN_FIELD(target);
  QUARN_FIELD(parts);
  QUARN_FIELD(gates);
  QUARN_FIELD(icon);
  QUARN_FIELD(self);
  d.Method("Hear", &Soldier::Hear);
}

struct GameSetting final : Asset {
  Text line;
  QUARN_DESCRIBED(GameSetting);
};

QUARN_DESCRIBE(GameSetting) {
  d.Class("Tests.GameSetting", Base<Asset>);
  QUARN_FIELD(line);
}

struct ObjectTemplateTest : testing::Test {
  ObjectTemplateTest() {
    // Being static, the one module serves all tests of the fixture, whose constructor registers it
    // again for each of them.
    static const Module module{"Tests.Templates", {&TypeOf<Soldier>, &TypeOf<GameSetting>}};
    Reflection::ReflectionUtil::RegistAssembly(module);
  }
  TestEngine engine;
};

TEST_F(ObjectTemplateTest, ACopyTakesFieldsAndInnerReferencesAlong) {
  engine.Put("data/Resources/ui/icon.png", AsText(*Texture(2, 3).ToPng()));
  // A target may be named before its object appears in the text, as Body/Head is here. A dot means
  // the object itself, and @ leads to an asset.
  engine.Put("data/Resources/Soldier.prefab", R"(
    <object name="Soldier" layer="5" position="1, 2, 3">
      <component class="Tests.Soldier" hp="3" target="Body/Head" icon="@ui/icon.png" self=".">
        <parts><item value="."/><item value="Body"/></parts>
        <gates><item value="7"/></gates>
      </component>
      <component class="Body" Drag="2" enabled="false"/>
      <object name="Body" active="false">
        <object name="Head"/>
        <component class="ClipPlayer" Tint="1,0,0,0.5" FirstClip="idle">
          <Clips><item Name="idle" Seconds="1.5"/></Clips>
        </component>
      </object>
    </object>)");
  const auto original = PackagedResources::Load<SceneObject>("Soldier");
  ASSERT_EQ(engine.TakeFailures(), Texts{});
  // Had the template's component been created, this would read "Head3". The template isn't among
  // the roots of the scene either.
  EXPECT_EQ(original->Get<Soldier>()->seen, "");
  EXPECT_TRUE(Scene::Current().Roots().empty());

  const auto copy = original->Copy();
  const auto soldier = copy->Get<Soldier>();
  EXPECT_EQ(copy->Name(), "Soldier(Clone)");
  EXPECT_EQ(copy->Layer(), 5);
  EXPECT_EQ(copy->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(soldier->seen, "Head3");
  // The reference must lead to the Head of the copy and not to that of the original.
  EXPECT_EQ(soldier->target, copy->GetTransform()->Find("Body/Head"));
  EXPECT_EQ((*soldier->parts)[0], copy);
  EXPECT_FALSE((*soldier->parts)[1]->Active());
  EXPECT_EQ(soldier->icon, PackagedResources::Load<Texture>("ui/icon"));
  // Soldier requires a Body and the template lists one as well. A second Body would raise the
  // count to four.
  EXPECT_EQ(copy->Components().size(), 3u);
  EXPECT_TRUE(copy->Get<Body>()->Drag == 2 && !copy->Get<Body>()->Enabled());
  EXPECT_EQ(copy->FirstInTree<ClipPlayer>()->Playing(0)->Played->Seconds, 1.5f);

  // The target now lies outside the copied tree, so the next copy keeps pointing to the same Boss.
  soldier->target = SceneObject::Create("Boss")->GetTransform();
  const auto second = copy->Copy(copy->GetTransform())->Get<Soldier>();
  // Adding to the second list must leave the first at one entry, which shows that lists are copied
  // and not shared.
  second->gates->Add(8);
  EXPECT_EQ(second->target, soldier->target);
  EXPECT_EQ(soldier->gates->Count(), 1);

  // The field self makes the component refer to itself, so it can go away only if destroying it
  // also clears its references.
  const WeakRef<Soldier> weak = original->Copy()->Get<Soldier>();
  DestroyNow(weak.lock()->Owner());
  engine.Step();
  EXPECT_TRUE(weak.expired());
}

TEST_F(ObjectTemplateTest, RefusesWhatItCannotRead) {
  const auto with = [](std::string component) { return "<object><component " + component + "/></object>"; };
  std::string deep;
  for (int i = 0; i < 5000; ++i) deep = "<object>" + deep + "</object>";
  // One flaw per text: layers end at 31, a position needs three numbers, GameSetting is an asset
  // and no component, Body has no Mass, and a comma is no decimal point.
  for (const std::string& xml :
       Texts{"", "<asset/>", "<object layer='32'/>", "<object position='1,2'/>", deep, with(""), with("class='None'"),
             with("class='Tests.GameSetting'"), with("class='Body' Mass='1'"), with("class='Body' Drag='much'"),
             with("class='Body' Drag='1,5'"), with("class='Tests.Soldier' target='Nowhere'")}) {
    EXPECT_THROW(ReadObjectTemplate(xml), FormatError) << xml.substr(0, 80);
  }
  // The template names itself while it is still being read. It is delivered all the same, with
  // that one reference reported.
  engine.Put("data/Resources/Loop.prefab",
             "<object><component class='Tests.Soldier'><parts><item value='@Loop.prefab'/>"
             "</parts></component></object>");
  EXPECT_TRUE(PackagedResources::Load("Loop"));
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
}

TEST_F(ObjectTemplateTest, TheFirstSceneStandsWholeBeforeAnyComponentIsCreated) {
  // The outer object has no name and just holds the scene, so its children become the roots. The
  // target path starts there and not at Main.
  Scene::Current().Load(
      *ReadObjectTemplate("<object><object name='Main'><component class='Tests.Soldier' "
                          "target='Other'/></object><object name='Other'/></object>"));
  const auto soldier = SceneObject::Find("/Main")->Get<Soldier>();
  EXPECT_EQ(soldier->target->Owner(), SceneObject::Find("/Other"));
  // Other comes after Main in the text, yet it already exists when the component of Main is
  // created.
  EXPECT_EQ(soldier->seen, "Other0");

  Bridge::Post("Main", "Hear", "hello");
  Bridge::Post("Main", "Unknown", "a token");
  engine.Step();
  EXPECT_EQ(soldier->seen, "hello");
  // The exact text matters, because the content of a message nobody takes must not appear in the
  // log.
  EXPECT_EQ(engine.TakeLog(LogKind::Warning), Texts{"Nobody takes the message Unknown for Main"});
}

TEST_F(ObjectTemplateTest, AComponentThatIsNotDescribedIsNotCopiedAsItsBase) {
  const auto object = SceneObject::Create("a");
  // The probe sits on a child, so the copy fails inside the tree. One root at the end means that
  // nothing half built was left in the scene.
  SceneObject::Create("b", object->GetTransform())->Add<Probe>([](Probe&, const std::string&) {});
  EXPECT_THROW(object->Copy(), InvalidOperationError);
  EXPECT_EQ(Scene::Current().Roots().size(), 1u);
}

TEST_F(ObjectTemplateTest, APackagedNameIsThePathWithoutItsLastExtension) {
  engine.Put("data/Resources/units/1.xml", "xml");
  engine.Put("data/Resources/GameSetting.asset", "<asset class='Tests.GameSetting' line='dev'/>");
  engine.Put("data/secret.txt", "outside");
  for (const char* name : {"units/1.xml", "../secret", "units", ""})
    EXPECT_FALSE(PackagedResources::Load(name)) << name;
  EXPECT_FALSE(PackagedResources::Load<Texture>("units/1"));
  // The literal is split because the b of bin would otherwise be read as another digit of the last
  // escape. The three bytes before it are a byte order mark, which the content must not show.
  engine.Put("data/Resources/units/1.xml.bin",
             "\xEF\xBB\xBF"
             "bin");
  EXPECT_EQ(PackagedResources::Load<TextFile>("units/1.xml")->Content(), "bin");
  EXPECT_EQ(PackagedResources::Load<TextFile>("units/1")->Content(), "xml");
  EXPECT_EQ(PackagedResources::Load<GameSetting>("GameSetting")->line, "dev");

  const int64_t loaded = Asset::LoadedBytes(TypeOf<TextFile>());
  PackagedResources::UnloadUnused();
  // The two unused files take 3 and 6 bytes, the second including its byte order mark, so 9 are
  // given back.
  EXPECT_EQ(loaded - Asset::LoadedBytes(TypeOf<TextFile>()), 9);
}

TEST(TextureTest, APngKeepsEveryPixelAndAFailedReadChangesNothing) {
  for (const bool alpha : {true, false}) {
    Texture picture(3, 2, alpha), read(1, 1);
    // The values 0.2 and 0.4 are 51 / 255 and 102 / 255, so they survive eight bits a channel and
    // can be compared exactly.
    picture.SetPixel(2, 1, {1, 0.2f, 0, 0.4f});
    const Ref<ByteArray> png = picture.ToPng();
    ASSERT_TRUE(read.LoadPng(AsSpan(*png)));
    // The first 33 bytes of a PNG are its signature and header, so 45 bytes already give the size
    // but not the whole picture. The picture read before must remain.
    EXPECT_FALSE(read.LoadPng(AsSpan(*png).first(45)));
    EXPECT_EQ(read.HasAlpha(), alpha);
    EXPECT_EQ(read.Pixel(2, 1), (Color{1, 0.2f, 0, alpha ? 0.4f : 1}));
  }
}

TEST(TextureTest, SixteenBitsWithoutAGammaAreAsBrightAsEight) {
  const auto grey = ToBytes(CUtils::Base64ToBin(
      "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABEAAAAABq7kcWAAAAC0lEQVR4nGNoaAAAAYMBARg1IhUAAAAASUVORK5CYII="));
  Texture read(1, 1);
  ASSERT_TRUE(read.LoadPng(AsSpan(*grey)));
  // The expected value is the stored level taken as it is. Treating samples of sixteen bits as
  // linear light would give a different brightness.
  EXPECT_FLOAT_EQ(read.Pixel(0, 0).R, 128 / 255.f);
}

// "0.prefab", "1.prefab" and so on: each names the next one twice, and ends with `last`.
Ref<Bundle> ChainOfTemplates(int length, const std::string& last) {
  std::vector<PackedFile> files;
  for (int i = 0; i < length; ++i) {
    // Naming the next file twice makes the number of reads double at every step unless a result is
    // reused.
    const std::string next = "<item value='@" + std::to_string(i + 1) + ".prefab'/>";
    const std::string soldier = "<component class='Tests.Soldier'><parts>" + next + next + "</parts></component>";
    files.push_back({std::to_string(i) + ".prefab", ToBytes("<object>" + soldier + last + "</object>")});
  }
  return Bundle::FromMemory(PackBundle(files));
}

TEST_F(ObjectTemplateTest, AChainOfTemplatesIsFollowedOnlySoFar) {
  EXPECT_TRUE(ChainOfTemplates(5000, "")->Load<SceneObject>("0.prefab"));
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
}

TEST_F(ObjectTemplateTest, ADamagedTemplateIsReadOnceHoweverOftenItIsNamed) {
  const auto bundle = ChainOfTemplates(10, "<component class='Body' Drag='much'/>");
  for (int attempt = 0; attempt < 2; ++attempt) {
    EXPECT_FALSE(bundle->Load<SceneObject>("0.prefab"));
    // All ten templates are damaged and each is reported once. Reading again for every reference
    // would give 1 + 2 + 4 up to 512, or 1023. The second attempt reports ten again, so a failure
    // is not remembered between loads.
    EXPECT_EQ(engine.TakeFailures().size(), 10u);
  }
}

TEST_F(ObjectTemplateTest, AnAssetIsReadOnceInALoadAlsoWhenNothingKeepsIt) {
  const std::string part = "<parts><item value='@b.prefab'/></parts>";
  // The empty parts in the middle drop what the first list held, so nothing in the object keeps
  // b.prefab when the third names it again.
  const std::string twice =
      "<object><component class='Tests.Soldier'>" + part + "<parts/>" + part + "</component></object>";
  const auto bundle = Bundle::FromMemory(
      PackBundle({{"a.prefab", ToBytes(twice)},
                  {"b.prefab", ToBytes("<object><component class='Tests.Soldier' icon='@missing.png'/></object>")}}));
  const auto asset = bundle->Load<SceneObject>("a.prefab");
  EXPECT_TRUE(asset->Get<Soldier>()->parts->Length() == 1);
  // Reading b.prefab warns about its missing icon, so the number of warnings is the number of
  // times it was read.
  EXPECT_EQ(std::ranges::count(engine.Lines, LogKind::Warning, &LogLine::Kind), 1);
}

}  // namespace
}  // namespace QuarnCore::Engine
