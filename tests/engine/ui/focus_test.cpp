#include "tests/engine/ui/page.h"

#include "engine/ui/focus.h"
#include "engine/ui/scroll.h"

namespace {
/// A page with three buttons and a scrolling list, most of which is hidden.
constexpr const char* Menu = R"xml(
    <Box id="Back" anchor="TL" offset="40,40" size="100,100"><Button/></Box>
    <Box id="Start" anchor="BR" offset="40,40" size="300,100" style="act"><Button/></Box>
    <Box id="Tab" anchor="BL" offset="240,40" size="300,100"><Button/></Box>
    <Widget id="List" anchor="C" size="400,300"><Mask/><ScrollView/>
        <Widget id="Rows" anchor="FillTop" size="0,1000">
            <Box id="Row1" anchor="TC" offset="0,0" size="400,200"><Button/></Box>
            <Box id="Row2" anchor="TC" offset="0,400" size="400,200"><Button/></Box>
            <Box id="Row3" anchor="TC" offset="0,800" size="400,200"><Button/></Box>
        </Widget>
    </Widget>)xml";

struct Keyboard : Page {
    using Page::Page;
    std::string Walk(std::initializer_list<const char*> keys) {
        std::string order;
        for (const char* key : keys) {
            Key(key);
            Frames(2);
            order += Focus::Get() ? std::string(Focus::Get()->Name()) + ' ' : "- ";
        }
        return order;
    }
};
}

TEST(Focus, ArrowKeysMoveFromButtonToButton) {
    Keyboard menu(Menu);
    EXPECT_EQ(menu.Walk({"Left", "Up", "Down", "Down", "Down", "Right", "Left"}), "Start Row1 Row2 Row3 Tab Start Tab ");
    EXPECT_EQ(menu.Walk({"Up", "Up", "Up", "Up"}), "Row3 Row2 Row1 Back ") << "the list scrolls to hidden rows";
    int clicks = 0;
    menu.Find<Button>("Back").onClick.Add(menu.Find<Canvas>("Canvas"), [&] { ++clicks; });
    menu.Key("Return");
    menu.Frames(2);
    EXPECT_EQ(clicks, 1);
}

TEST(Focus, ContinuesWhereAButtonHasDisappeared) {
    for (const bool isDestroyed : {false, true}) {
        Keyboard shop("<Widget id='Goods' anchor='BL' offset='100,300' size='800,600'><Mask/><ScrollView/><Widget id='Rows' anchor='Fill'>"
                      "<Box id='Key' anchor='TL' offset='0,0' size='300,200'><Button/></Box>"
                      "<Box id='Cell' anchor='TL' offset='0,300' size='300,200'><Button/></Box>"
                      "<Box id='Card' anchor='TL' offset='400,0' size='300,200'><Button/></Box></Widget></Widget>"
                      "<Box id='Start' anchor='BR' offset='40,40' size='300,100' style='act'><Button/></Box>");
        EXPECT_EQ(shop.Walk({"Up", "Left", "Up"}), "Start Cell Key ");
        SceneObject& sold = shop.Find<Button>("Key").Object();
        isDestroyed ? sold.Destroy() : sold.SetActive(false);
        shop.Run(2);
        EXPECT_EQ(Focus::Get(), nullptr);
        EXPECT_EQ(shop.Walk({"Down"}), "Cell ");
    }
}

TEST(Focus, LeftAndRightPreferAFarButtonInTheSameRow) {
    Keyboard garage("<Box id='Equipment' anchor='BL' offset='520,40' size='336,112'><Button/></Box>"
                    "<Box id='TakeOff' anchor='BL' offset='790,216' size='316,108'><Button/></Box>"
                    "<Box id='Levels' anchor='BR' offset='40,40' size='356,116' style='act'><Button/></Box>");
    EXPECT_EQ(garage.Walk({"Right", "Left", "Right", "Left", "Up"}), "Levels Equipment Levels Equipment TakeOff ");
    Keyboard cars("<Box id='Previous' anchor='BL' offset='340,188' size='104,96'><Button/></Box>"
                  "<Box id='Next' anchor='BL' offset='1186,188' size='104,96'><Button/></Box>"
                  "<Box id='Equipment' anchor='BL' offset='522,46' size='334,104'><Button/></Box>");
    EXPECT_EQ(cars.Walk({"Left", "Left", "Right", "Down", "Left"}), "Next Previous Next Equipment Previous ");
}

TEST(Focus, LeftAndRightIgnoreARowThatOnlyTouchesTheirOwn) {
    Keyboard map("<Box id='Level' anchor='BL' offset='556,163' size='220,220'><Button/></Box>"
                 "<Box id='NextLevel' anchor='BL' offset='1042,185' size='220,220'><Button/></Box>"
                 "<Box id='Library' anchor='BL' offset='842,46' size='176,140'><Button/></Box>");
    EXPECT_EQ(map.Walk({"Left", "Left", "Right", "Down", "Left"}), "NextLevel Level NextLevel Library Level ");
}

TEST(Focus, UpLeadsToTheButtonAboveRatherThanToOneNearlyBeside) {
    Keyboard equipment("<Box id='Merge' anchor='BL' offset='1532,852' size='348,88'><Button/></Box>"
                       "<Box id='Inventory' anchor='BL' offset='1170,852' size='348,88'><Button/></Box>"
                       "<Box id='Turrets' anchor='BL' offset='1188,708' size='96,104'><Button/></Box>"
                       "<Box id='Item' anchor='BL' offset='1308,564' size='176,176'><Button/></Box>"
                       "<Box id='Levels' anchor='BR' offset='40,46' size='356,116' style='act'><Button/></Box>");
    EXPECT_EQ(equipment.Walk({"Up", "Up", "Right", "Left", "Down", "Right"}), "Item Inventory Merge Inventory Turrets Item ");
}

TEST(Focus, ComesBackWhenAWindowCloses) {
    Keyboard menu(Menu);
    EXPECT_EQ(menu.Walk({"Left", "Left"}), "Start Tab ");
    SceneObject& question = menu.Show("<Shade id='Shade'/><Box id='No' anchor='C' offset='-200,0'><Button/></Box>"
                                      "<Box id='Yes' anchor='C' offset='200,0' style='act'><Button/></Box>",
                                      1);
    menu.Frames();
    EXPECT_EQ(menu.Walk({"Left", "Left", "Right"}), "No No Yes ") << "starts on \"No\"";
    question.SetActive(false);
    menu.Frames(2);
    ASSERT_TRUE(Focus::Get());
    EXPECT_EQ(Focus::Get()->Name(), "Tab");
}

TEST(Focus, FollowsARowToItsNewPlace) {
    Keyboard menu(Menu);
    EXPECT_EQ(menu.Walk({"Left", "Up", "Down"}), "Start Row1 Row2 ");
    SceneObject &first = menu.Find("Row1"), &second = menu.Find("Row2");
    second.SetActive(false); // the list now shows only this row, in the object of the first one
    first.SetName("Row2");
    menu.Find<ScrollView>("List").SetOffset(0);
    menu.Frames(2);
    EXPECT_EQ(Focus::Get(), &first);

    second.SetActive(true); // back to the list as it was
    first.SetName("Row1");
    menu.Find<ScrollView>("List").SetOffset(400);
    menu.Frames(2);
    EXPECT_EQ(Focus::Get(), &second);
}

TEST(Focus, IgnoresKeysThatAButtonUses) {
    Keyboard car(std::string(Menu) + "<Box id='Next' anchor='TR' size='100,100'><Button keys='Left'/></Box>");
    EXPECT_EQ(car.Walk({"Left", "Up", "Left"}), "- Start Tab ");
    Keyboard busy(std::string(Menu) + "<Box id='Next' anchor='TR' size='100,100'><Button keys='Left' isInteractable='false'/></Box>");
    EXPECT_EQ(busy.Walk({"Left", "Left"}), "- - ") << "a disabled button still claims its key";
    Keyboard road(std::string(Menu) + "<Box id='Pad' anchor='TR' size='100,100'><HoldButton keys='Left; A'/></Box>");
    EXPECT_EQ(road.Walk({"Up", "Left", "Right"}), "- - - ");
    SceneObject& pad = road.Find<Button>("Pad").Object();
    pad.SetActive(false);
    EXPECT_EQ(road.Walk({"Left"}), "- ") << "keys of a button that was just hidden are still ignored";
    road.Run(1.5f);
    EXPECT_EQ(road.Walk({"Left"}), "Start ");
    pad.SetActive(true);
    road.Frames(2);
    pad.SetActive(false);
    road.Frames(2);
    EXPECT_FALSE(Focus::Get()) << "driving ends the highlight";
}

TEST(Focus, StartsOnAButtonThatDoesntLeaveThePage) {
    Keyboard lesson("<Box id='Add' anchor='L' size='300,100'><Button/></Box><Box id='Skip' anchor='TR' size='300,100'><Button keys='Escape'/></Box>");
    EXPECT_EQ(lesson.Walk({"Right", "Up"}), "Add Skip ");
    Keyboard wrecked("<Box id='GiveUp' anchor='BC' size='300,100'><Button/></Box><Box id='Video' anchor='C' size='300,100'><Button/></Box>");
    EXPECT_EQ(wrecked.Walk({"Left"}), "Video ") << "never starts on \"give up\"";
}

TEST(Focus, DisappearsOnATouch) {
    Keyboard lesson("<Box id='Add' anchor='L' size='300,100'><Button/></Box><Box id='Skip' anchor='TR' size='300,100'><Button/></Box>");
    EXPECT_EQ(lesson.Walk({"Right", "Up"}), "Add Skip ");
    lesson.Down("Add");
    lesson.Frames(2);
    EXPECT_FALSE(Focus::Get()) << "disappears on a touch";
}

TEST(Focus, ControlsSlidersAndToggles) {
    Keyboard settings("<Box id='Music' anchor='TL' size='400,80'><Slider value='0.5'/><Bar/></Box>"
                      "<Box id='Sound' anchor='L' size='140,80'><Toggle/></Box>");
    EXPECT_EQ(settings.Walk({"Up", "Up", "Right", "Right"}), "Sound Music Music Music ");
    EXPECT_NEAR(settings.Find<Slider>("Music").Value(), 0.7f, 0.001f);
    settings.Walk({"Down", "Return"});
    EXPECT_TRUE(settings.Find<Toggle>("Sound").IsOn());
}
