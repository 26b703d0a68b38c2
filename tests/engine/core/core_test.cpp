#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/math.h"
#include "engine/core/random.h"
#include "engine/core/text.h"

#include <gtest/gtest.h>

namespace {
ENUM(Effects, Shock = 11, Revive = 200, After)

struct Wheel {
    float radius = 1;
    std::optional<std::string> label;
    FIELDS(radius, label)
};
struct Vehicle {
    std::string name;
    FIELDS(name)
};
struct Truck : Vehicle {
    std::vector<std::shared_ptr<Wheel>> wheels;
    Effects effect = Effects::Shock;
    FIELDS_OF(Vehicle, wheels, effect)
};

struct Names : FieldVisitor {
    std::string text;
    void Field(const char* name, void*, const Type& type) override { text += std::string(name) + ":" + type.name + " "; }
};

struct Thing : Tracked {
    int heard = 0;
    void Hear(int loud) { heard += loud; }
};
}

TEST(Fields, VisitBaseClassesFirstAndCreateListItems) {
    Truck truck;
    Names names;
    truck.VisitFields(names);
    EXPECT_EQ(names.text, "name:string wheels:Wheel effect:Effects ");

    const Type& list = TypeOf<decltype(truck.wheels)>();
    auto* pointer = list.add(&truck.wheels);
    static_cast<Wheel*>(list.item->inner(pointer))->radius = 3;
    EXPECT_EQ(truck.wheels.at(0)->radius, 3);
}

TEST(Enums, ConvertToAndFromNamesDespiteGaps) {
    EXPECT_EQ(EnumName(Effects::After), "After");
    EXPECT_EQ(int(Effects::After), 201);
    EXPECT_EQ(EnumName(Effects(5)), "5");
    EXPECT_EQ(ParseEnum<Effects>("Revive"), Effects::Revive);
    EXPECT_FALSE(ParseEnum<Effects>("revive"));
}

TEST(Event, SkipsOnlyRemovedAndDestroyedSubscribers) {
    Event<int> event;
    Thing first, last;
    auto destroyed = std::make_unique<Thing>();
    Subscription own;
    own = event.Add(first, [&](int loud) {
        first.heard += loud;
        own.End();
        destroyed.reset();
        event.Add(first, &Thing::Hear);
    });
    event.Add(*destroyed, [](int) { FAIL() << "its owner is destroyed"; });
    event.Add(last, &Thing::Hear);

    event.Raise(2);
    EXPECT_EQ(first.heard, 2);
    EXPECT_EQ(last.heard, 2);
    event.Raise(1);
    EXPECT_EQ(first.heard, 3);
    EXPECT_EQ(last.heard, 3);
}

TEST(Event, MayBeDestroyedByItsHandler) {
    auto event = std::make_unique<Event<>>();
    Thing owner;
    event->Add(owner, [&] { event.reset(); });
    event->Add(owner, [&] { owner.heard = 1; });
    event->Raise();
    EXPECT_EQ(owner.heard, 1);
}

TEST(Event, RemovingAHandlerReleasesItsCaptures) {
    struct Guest : Thing {
        explicit Guest(Event<>& event) : event(event) {}
        ~Guest() override { event.Remove(*this); }
        Event<>& event;
    };
    Event<> event;
    Thing host, last;
    auto guest = std::make_shared<Guest>(event);
    event.Add(*guest, [] { FAIL() << "its owner is destroyed"; });
    event.Add(host, [guest] {});
    event.Add(last, [&] { ++last.heard; });
    guest.reset();
    event.Remove(host); // destroys the handler and its captured guest, whose destructor calls `Remove`, too
    event.Raise();
    EXPECT_EQ(last.heard, 1);
}

TEST(Ref, IsNullOnceTheTargetIsDestroyed) {
    auto object = std::make_unique<Thing>();
    const Ref<Thing> ref = object.get();
    EXPECT_TRUE(ref);
    object.reset();
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->heard = 1, MissingObject);
    EXPECT_EQ(ref, Ref<Thing>());
}

TEST(Math, PositiveAnglesTurnRightAndNoseDown) {
    const Vec3 right = Quat::Euler(0, 90, 0) * Vec3::Forward();
    EXPECT_NEAR(right.x, 1, 1e-5f);
    const Vec3 down = Quat::Euler(90, 0, 0) * Vec3::Forward();
    EXPECT_NEAR(down.y, -1, 1e-5f);
    for (const Vec3 angles : {Vec3{10, 200, 30}, Vec3{350, 5, 300}, Vec3{80, 359, 1}}) {
        const Vec3 back = Quat::Euler(angles).ToEuler();
        EXPECT_NEAR(Distance(back, angles), 0, 0.01f);
    }
    const Quat look = Quat::Look({1, 2, -3});
    EXPECT_NEAR(Distance(look * Vec3::Forward(), Vec3(1, 2, -3).Normalized()), 0, 1e-5f);
    EXPECT_GT((look * Vec3::Up()).y, 0);
}

TEST(DateTime, ComputesDatesAndStaysInItsRange) {
    const DateTime day(2024, 2, 29, 12, 30, 15);
    EXPECT_EQ(day.Ticks(), 638448066150000000);
    EXPECT_EQ(day.AddDays(366).Month(), 3);
    EXPECT_EQ((DateTime() - TimeSpan::FromDays(1)).Ticks(), 0);
    EXPECT_EQ((DateTime::MaxValue() + TimeSpan::FromDays(1)).Year(), 9999);
    const TimeSpan before = DateTime(2024, 1, 1) - DateTime(2024, 1, 2, 3);
    EXPECT_EQ(before.Days(), -1);
    EXPECT_EQ(before.Hours(), -3);
}

TEST(Text, ParsedNumbersMustFillTheWholeText) {
    EXPECT_EQ(ParseFloat(" 0.5 "), 0.5f);
    EXPECT_FALSE(ParseInt("12x"));
    EXPECT_FALSE(ParseInt("99999999999"));
    EXPECT_EQ(Format("{} of {}", 1, 0.5f), "1 of 0.5");
}

TEST(Files, ReadReturnsNothingAfterAReadError) {
    EXPECT_EQ(Files::Read("/proc/self/mem"), std::nullopt); // can be opened, but reading its start fails
    EXPECT_EQ(Files::Read("/dev/null"), "");
}
