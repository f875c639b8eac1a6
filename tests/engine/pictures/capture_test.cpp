/*
 * Renders scenes and windows and checks either the list of things to draw or single pixels of the
 * finished picture. Capture::ListScreen gives the order, boxes and colours before painting;
 * OfScreen and OfCamera paint, and SaveScreenAtFrameEnd writes a file once the engine steps. The
 * fixture supplies a camera that looks along z and helpers that add shapes and find colours.
 * Pixels count from the top left, but the areas passed to a capture count from the bottom left.
 */
#include "engine/pictures/capture.h"

#include <fstream>
#include <limits>

#include "engine/assets/object_template.h"
#include "engine/motion/clip_player.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/language.h"
#include "engine/ui/toolkit_fixture.h"
#include "engine/ui/world_panel.h"
#include "engine/view/camera.h"

namespace QuarnCore::Engine {
namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

// A screen of 400 x 400, on which a unit is 40 pixels.
class Pictures : public Ui::ToolkitTest {
 protected:
  // The camera member exists by the time this body runs. It stands at z -10, so shapes at z 0 are
  // in front of it and one at -20 is behind.
  Pictures() {
    Screen::Resize(400, 400);
    camera->Orthographic = true;
    camera->GetTransform()->SetPosition({0, 0, -10});
  }

  static Ref<ShapeRenderer> AddShape(const Vector3& position, const Color& fill) {
    const auto shape = SceneObject::Create("shape")->Add<ShapeRenderer>();
    shape->GetTransform()->SetPosition(position);
    shape->Fill = fill;
    return shape;
  }

  // Around the pixels of exactly that colour.
  static RectangleF Extent(const Texture& picture, const Color& color) {
    // Blended edge pixels do not match and are left out. The box runs from the first pixel to the
    // last, so 40 pixels in a row give a width of 39.
    std::vector<Vector2> found;
    for (int y = 0; y < picture.Height(); ++y) {
      for (int x = 0; x < picture.Width(); ++x) {
        if (picture.Pixel(x, y) == color) found.emplace_back(x, y);
      }
    }
    return BoxAround(found);
  }

  const Ref<Camera> camera = SceneObject::Create("camera")->Add<Camera>();
};

TEST_F(Pictures, ObjectsAreListedByOrderThenFromFarToNear) {
  // The farthest of the visible shapes, yet painted after the others because its order is higher;
  // depth decides only within one order.
  AddShape({0, 0, 9}, kBlue)->SortingOrder = 1;
  AddShape({1, 2, 0}, kGreen);
  AddShape({0, 0, 5}, kRed)->Ellipse = true;
  // This shape is behind the camera, the next is inactive and the third wholly dissolved, so none
  // is listed. The fourth is on layer 3, which the main camera's mask leaves out.
  AddShape({0, 0, -20}, Color::White);
  AddShape({}, Color::White)->Owner()->SetActive(false);
  AddShape({}, Color::White)->Dissolve = 1;
  AddShape({}, Color::White)->Owner()->SetLayer(3);
  camera->LayerMask = 1;

  const auto overlay = camera->Owner()->Add<Camera>();
  overlay->IsOverlay = overlay->Orthographic = true;
  overlay->LayerMask = 1 << 3;
  // The background and three shapes. An overlay camera adds nothing until it is in the stack of
  // another camera.
  EXPECT_EQ(Capture::ListScreen().size(), 4u);
  camera->Stack->Add(overlay);

  const DrawList list = Capture::ListScreen();
  std::vector<Color> colors;
  for (const DrawItem& item : list) colors.push_back(item.Paint);
  ASSERT_EQ(colors, (std::vector{Color::Black, kRed, kGreen, kBlue, Color::White}));
  EXPECT_EQ(list[1].Kind, DrawKind::Ellipse);
  // One unit right and two up put the centre at (240, 120), as y runs downwards here; half of 40
  // is taken off both.
  EXPECT_EQ(list[2].Box, RectangleF(220, 100, 40, 40));
}

TEST_F(Pictures, TintAnimationAndDissolveColourARenderer) {
  const auto model = SceneObject::Create("model");
  model->Add<ClipPlayer>()->Tint = {1, 0.5f, 1, 1};
  const auto shape = SceneObject::Create("body", model->GetTransform())->Add<ShapeRenderer>();
  shape->TintColor = {1, 1, 0.25f, 1};
  shape->Dissolve = 0.25f;
  // The tint of the parent's player and the shape's own are multiplied, and dissolving takes its
  // share from the alpha: 1 - 0.25 = 0.75.
  EXPECT_EQ(Capture::ListScreen().back().Paint, (Color{1, 0.5f, 0.25f, 0.75f}));
}

TEST_F(Pictures, MirroringAndPerspectiveShow) {
  const auto shape = AddShape({}, Color::White);
  shape->Picture = TwoColorTexture(8, 8, kRed, kBlue);
  // Lies 15 pixels left of the middle, inside the left half of a shape that covers 180 to 220.
  EXPECT_EQ(Capture::OfScreen()->Pixel(185, 200), kRed);
  shape->GetTransform()->SetLocalScale({-1, 1, 1});
  EXPECT_EQ(Capture::OfScreen()->Pixel(185, 200), kBlue);

  shape->Picture = nullptr;
  shape->Size = {6, 6};
  // Tilted by 60 degrees, the square would cover x 80 to 320 and y 140 to 260 without perspective,
  // and both points below would be white. Perspective narrows the far edge, so the upper point
  // falls outside.
  shape->GetTransform()->SetAngles({60, 0, 0});
  camera->Orthographic = false;
  const auto ground = Capture::OfScreen();
  EXPECT_EQ(ground->Pixel(90, 255), Color::White);  // the near edge is the wider one
  EXPECT_EQ(ground->Pixel(90, 165), Color::Black);
}

TEST_F(Pictures, AreasCountFromTheBottomLeft) {
  AddShape({-4.5f, -4.5f, 0}, kGreen);
  Show("<group name='Main'><shape at='0,390' size='10,10' color='#ff0000'/></group>");
  // Takes the lowest 60 rows, 340 to 399, so the green square from row 360 starts at 20. The width
  // of 50.9 is cut to 50, not rounded.
  const auto corner = Capture::OfScreen({0, 0, 50.9f, 60});
  EXPECT_EQ(Extent(*corner, kGreen), RectangleF(0, 20, 39, 39));
  // The window is painted over the scene, so its shape hides that part of the green one.
  EXPECT_EQ(corner->Pixel(5, 55), kRed);
  EXPECT_EQ(corner->Width(), 50);

  // Here the size scales the camera's whole view down to a quarter instead of cutting out a piece,
  // so 40 pixels become 10.
  const auto small = Capture::OfCamera(*camera, {0, 0, 100, 100});
  EXPECT_EQ(Extent(*small, kGreen), RectangleF(0, 90, 9, 9));
  EXPECT_FALSE(small->HasAlpha());
  EXPECT_THROW(Capture::OfScreen({0, 0, 0, 5}), ArgumentOutOfRangeError);
}

TEST_F(Pictures, TextsAreAlignedAndBrokenInTheirBox) {
  // Bytes that are no font must not stop the text from being drawn.
  Ui::Language::Current().RegisterFont("", New<Font>(ToBytes("no font, so the built-in one serves")));
  Show(R"(<group name="Main">
    <label at="0,0" size="400,100" align="0.5,0.5" fontSize="60" color="#ff0000" text="国国"/>
    <label at="0,100" size="400,100" align="1,0" fontSize="40" color="#00ff00" text="H"/>
    <label at="0,200" size="130,200" fontSize="40" color="#0000ff" text="HHH HHH"/></group>)");
  const auto picture = Capture::OfScreen();
  EXPECT_NEAR(Extent(*picture, kRed).Center().X, 200, 3);
  EXPECT_NEAR(Extent(*picture, kRed).Center().Y, 50, 3);
  EXPECT_NEAR(Extent(*picture, kGreen).Right(), 396, 4);
  // Both words in one line would be more than twice this wide and exceed the box of 130, so the
  // text breaks at the space and is two lines high.
  EXPECT_NEAR(Extent(*picture, kBlue).Width, 78, 8);
  EXPECT_NEAR(Extent(*picture, kBlue).Height, 78, 4);
}

TEST_F(Pictures, WhatCannotBePaintedSpoilsNothingElse) {
  // An enormous size, a scale of 0 and a size that is not a number each have to get through the
  // painter without stopping it. The green shape, added last at the same place, shows that
  // painting went on.
  AddShape({}, kRed)->Size = {1e30f, 1e30f};
  AddShape({}, kRed)->GetTransform()->SetLocalScale({0, 1, 1});
  AddShape({}, kRed)->Size = Vector2::NaN;
  AddShape({}, kGreen);
  EXPECT_EQ(Capture::OfScreen()->Pixel(200, 200), kGreen);
}

TEST_F(Pictures, ABorderGoesNoFurtherThanItsShape) {
  for (const bool ellipse : {true, false}) {
    // Half the shape is 0.5, so the first border already fills it to the centre, and wider ones up
    // to infinity must look the same.
    for (const float border : {0.5f, 0.6f, 1e8f, std::numeric_limits<float>::infinity()}) {
      const auto shape = AddShape({}, kRed);
      shape->Ellipse = ellipse;
      shape->Border = border;
      shape->BorderColor = kBlue;
      const auto picture = Capture::OfScreen();
      // The centre is covered by the border, while x 225 lies 5 pixels beyond the edge at 220 and
      // stays background.
      EXPECT_EQ(picture->Pixel(200, 200), kBlue) << border;
      EXPECT_EQ(picture->Pixel(225, 200), Color::Black) << border;
      // Removed at once, or the next round's picture would still contain it.
      DestroyNow(shape->Owner());
    }
  }
}

// Set KEEP_PICTURE to a path to look at it.
TEST_F(Pictures, AWindowOverASceneIsSavedAtTheEndOfTheFrame) {
  Screen::Resize(540, 960);
  // The design is twice the screen's size, so coordinates in the window are halved on screen. In
  // the scene, 10 units fill 960 pixels, or 96 each.
  Ui::Root::Current()->SetDesignSize({1080, 1920});
  camera->Background = {0.4f, 0.6f, 0.8f, 1};
  const auto window = Show(R"(<picture name="flag" texture="atlas.png"/>
    <bar name="Life" size="120,18" max="100" value="60" pivot="0.5,0.5" pivotIsAnchor="true">
      <shape color="#000000aa" corner="9"/><shape name="fill" color="#00ff00" corner="9"/></bar>
    <button name="Row" size="760,110"><shape color="#33405c" corner="24"/>
      <label name="title" at="30,0" fontSize="44" align="0,0.5"/></button>
    <group name="Main"><group at="110,1050" size="860,760">
      <shape color="#202840" corner="48" border="6" borderColor="#e0b860"/>
      <label at="0,20" size="860,110" fontSize="64" bold="true" align="0.5,0.5" color="#ffe0a0" text="英雄 Heroes"/>
      <list at="50,150" size="760,300" gap="16">
        <use component="ui://p/Row" title="Knight 骑士"/><use component="ui://p/Row" title="Archer 弓手"/>
        <use component="ui://p/Row" title="Mage 法师"/></list>
      <richLabel at="50,470" size="760,110" fontSize="36"
                 text="Whoever holds the flag &lt;img src ='ui://p/flag'/> at dusk wins the valley and its mines."/>
      <button at="280,610" size="300,100" title="Fight"><shape color="#f0a040" colorBelow="#c06020" corner="50"/>
        <label name="title" fontSize="48" align="0.5,0.5"/></button>
    </group></group>)");
  const auto scene = ReadObjectTemplate(R"(<object name="field">
    <object name="grass" position="0,-2,5"><component class="ShapeRenderer" Size="8,7" Fill="0.2,0.6,0.2,1"/></object>
    <object name="sun" position="1.8,4,5"><component class="ShapeRenderer" Ellipse="true" Fill="1,1,0.6,1"/></object>
    <object name="unit" position="-1,0.5,0">
      <component class="ShapeRenderer" Size="0.8,1.2" Pivot="0.5,0" Corner="0.25" Fill="1,0,0,1" Border="0.04"/>
      <object name="head" position="0,1.5,0">
        <component class="WorldPanel" PackageName="p" ComponentName="Life"/></object>
      <object name="name" position="0,1.9,0"><component class="TextMesh" Content="Knight" LetterHeight="0.3"/></object>
    </object></object>)")
                         ->Copy();
  const char* keep = std::getenv("KEEP_PICTURE");
  const std::string path = keep ? keep : engine.Folder + "/screen.png";
  // The folder does not exist, so this save fails at the end of the frame. That must be logged as
  // one failure and must not hold up the save after it.
  Capture::SaveScreenAtFrameEnd(engine.Folder + "/no/such/folder.png");
  Capture::SaveScreenAtFrameEnd(path);
  engine.Step(2);
  EXPECT_EQ(engine.TakeFailures().size(), 1u);

  std::ifstream file(path, std::ios::binary);
  const std::vector<uint8_t> png(std::istreambuf_iterator<char>(file), {});
  Texture picture(1, 1);
  ASSERT_TRUE(picture.LoadPng(png));
  EXPECT_EQ(png[25], 2);  // the colour type of 24-bit files
  EXPECT_EQ(picture.Pixel(5, 5), (Color{102 / 255.f, 153 / 255.f, 204 / 255.f, 1}));
  // Inside the unit's body: its centre is one unit left of the middle, 270 - 96 = 174, and it
  // rises from row 432 to about 317.
  EXPECT_EQ(picture.Pixel(174, 380), kRed);
  // The bar is 120 pixels or 1.2 units wide and filled to 60 of 100, which makes about 69 pixels.
  EXPECT_NEAR(Extent(picture, kGreen).Width, 1.2f * 0.6f * 96, 4);
  const Color inWindow{0x20 / 255.f, 0x28 / 255.f, 0x40 / 255.f, 1};
  EXPECT_EQ(picture.Pixel(70, 760), inWindow);
  // The third row runs from 2 * (110 + 16) = 252 to 362 in a list 300 high. This pixel is at 312,
  // where the row would show if the list did not clip it.
  EXPECT_EQ(picture.Pixel(440, 756), inWindow);              // the list's last row is cut off
  // Only 2 design units inside the window's corner, which is rounded by 48, so the scene shows
  // through as it does at the left.
  EXPECT_EQ(picture.Pixel(56, 526), picture.Pixel(5, 526));  // the corner is round

  // The world panel and the window both use the package, and its count returns to 0 only when both
  // have let go.
  DestroyNow(scene);
  window->Dispose();
  EXPECT_EQ(uses["p"], 0);
}

}  // namespace
}  // namespace QuarnCore::Engine
