#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"

#include <gtest/gtest.h>

// Changes scenes at random, in every legal way and at any moment. Faults show up mostly under the sanitizers.

namespace {
bool OneIn(int count) { return Random::Range(0, count) == 0; }
float Somewhere() { return Random::Range(-3.0f, 3.0f); }

std::vector<SceneObject*> AllObjects() {
    std::vector<SceneObject*> all;
    const auto take = [&](SceneObject& object) {
        all.push_back(&object);
        return true;
    };
    Scenes::Walk(take, Scenes::Which::All);
    return all;
}

/// Makes random changes in every hook, contact, routine, condition and event.
class Vandal : public Component {
public:
    static inline Event<> event;
    static inline int depth = 0, deeds = 0;

    void Act() {
        if (depth > 4 || !OneIn(3)) return;
        struct Deeper {
            Deeper() { ++depth; }
            ~Deeper() { --depth; }
        } const deeper;
        ++deeds;
        const auto all = AllObjects();
        SceneObject& victim = all.empty() || OneIn(2) ? Object() : *all[size_t(Random::Range(0, int(all.size())))];
        Do(victim, all.empty() ? Object() : *all[size_t(Random::Range(0, int(all.size())))]);
    }
    METHODS_OF(Component, Act)

    static void Fill(SceneObject& object) {
        object.SetLayer(OneIn(2) ? 9 : 16);
        object.GetTransform().SetPosition({Somewhere(), Somewhere(), Somewhere()});
        if (OneIn(2)) object.Add<BoxCollider>().SetTrigger(OneIn(2));
        if (OneIn(2)) object.Add<Body>();
        if (OneIn(3)) object.Add<SphereCollider>();
        if (OneIn(4)) object.Add<Animator>().SetBool("is_ON", true);
        object.Add<Vandal>();
    }

private:
    void Do(SceneObject& object, SceneObject& other) {
        auto* body = object.Get<Body>();
        auto* collider = object.Get<Collider>();
        auto* animator = object.GetInParents<Animator>();
        Transform& place = object.GetTransform();
        const bool hasRoom = AllObjects().size() < 120;
        switch (Random::Range(0, 30)) {
        case 0: return object.Destroy();
        case 1: return object.SetActive(!object.ActiveSelf());
        case 2: return object.SetActive(true);
        case 3: return hasRoom ? Fill(SceneObject::Create("new", &other.GetTransform())) : place.DestroyChildren();
        case 4: return hasRoom ? Fill(SceneObject::Create("root")) : object.Destroy();
        case 5: return place.SetParent(OneIn(3) ? nullptr : &other.GetTransform());
        case 6:
            if (hasRoom) Templates::Copy(other, OneIn(2) ? nullptr : &place);
            return;
        case 7: return body ? body->SetKinematic(!body->IsKinematic()) : void(object.Add<Body>());
        case 8: return body ? body->Destroy() : void(object.Add<Body>());
        case 9: return collider ? collider->Destroy() : void(object.Add<BoxCollider>());
        case 10: return collider ? collider->SetTrigger(!collider->IsTrigger()) : void(object.Add<SphereCollider>());
        case 11: return object.SetLayer(OneIn(2) ? 9 : 16);
        case 12: return place.SetLocalScale(Vec3::One() * Random::Range(0.5f, 1.5f));
        case 13: return place.SetPosition({Somewhere(), Somewhere(), Somewhere()});
        case 14: return place.SetSiblingIndex(Random::Range(-1, 5));
        case 15: return void(Start(Wander()));
        case 16: return StopRoutines();
        case 17: return void(event.Add(*this, [this] { Act(); }));
        case 18: return event.Remove(*this);
        case 19: return event();
        case 20: return SetEnabled(!IsEnabled());
        case 21: return Destroy();
        case 22: return Physics::SetCollide(16, 9, OneIn(2));
        case 23: {
            std::array<Collider*, 8> found;
            const int count = Physics::OverlapSphere({}, 3, found);
            for (int i = 0; i < count; ++i) EXPECT_TRUE(found[size_t(i)]->IsAlive());
            return;
        }
        case 24: return Scenes::Load(OneIn(2) ? "chaos 1" : "chaos 2", OneIn(9) ? LoadMode::Single : LoadMode::Additive);
        case 25: return Scenes::MoveTo(object, OneIn(2) ? Scenes::Persistent() : Scenes::Active());
        case 26: return animator ? animator->SetLook(OneIn(2) ? "chaos" : "panel") : void(object.Add<Animator>());
        case 27:
            if (!animator) return;
            animator->Marker("here").onEnter.Add(*this, [this] { Act(); });
            animator->Marker("here").onExit.Add(*this, [this] { Act(); });
            return OneIn(2) ? animator->SetTrigger("go") : animator->Play("dance");
        case 28: return animator ? animator->SetBool("is_ON", !animator->GetBool("is_ON")) : void();
        case 29: throw std::runtime_error("on purpose");
        }
    }

    Routine Wander() {
        struct Parting {
            Vandal& vandal;
            ~Parting() {
                try {
                    vandal.Act();
                } catch (const std::exception&) {}
            }
        } const parting{*this};
        for (int i = 0; i < 5; ++i) {
            Act();
            if (OneIn(2)) co_await Seconds(0.03f);
            else
                co_await Until([&] {
                    Act();
                    return OneIn(3);
                });
        }
    }

    void OnCreated() override { Act(); }
    void OnEnabled() override { Act(); }
    void OnFirstFrame() override { Act(); }
    void OnStep() override { Act(); }
    void OnFrame() override { Act(); }
    void OnLateFrame() override { Act(); }
    void OnDisabled() override { Act(); }
    void OnDestroyed() override { Act(); }
    void OnTriggerEnter(Collider&) override { Act(); }
    void OnTriggerStay(Collider&) override { Act(); }
    void OnTriggerExit(Collider&) override { Act(); }
    void OnContactEnter(const Contact&) override { Act(); }
    void OnContactStay(const Contact&) override { Act(); }
    void OnContactExit(const Contact&) override { Act(); }
    FIELDS_OF(Component)
};
COMPONENT(Vandal)

bool Provide(const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots, bool checkOnly) {
    if (!name.starts_with("chaos")) return false;
    for (int i = 0; !checkOnly && i < 3; ++i) {
        roots.push_back(Scenes::MakeRoot("root"));
        roots.back()->Add<Vandal>();
        roots.back()->Add<BoxCollider>();
        roots.back()->Add<Body>();
    }
    return true;
}
}

TEST(Chaos, RandomLegalCallsBreakNothing) {
    Scenes::AddProvider(Provide);
    Animator::PutLook("chaos", R"({
        "rules": [{"when": "is_ON", "time": 0.1, "set": {".active": false, "new.active": true, ".scale": 2}}],
        "states": {"dance": {"marker": "here", "trigger": "go", "time": 0.1, "tracks": {"new.active": [[0, true], [0.05, false]]}, "calls": [[0.03, "Act"]]}}})");
    Log::SetPrintLevel(Log::Level(3)); // vandals throw and make impossible requests on purpose
    for (int seed = 1; seed <= 10; ++seed) {
        SCOPED_TRACE(seed);
        Frame::Reset();
        Random::Seed(uint64_t(seed));
        Vandal::deeds = 0;
        for (int frame = 0; frame < 300; ++frame) {
            for (size_t count = AllObjects().size(); count < 40; ++count) Vandal::Fill(SceneObject::Create("fresh"));
            if (frame % 10 == 0)
                for (auto* vandal : Scenes::FindAll<Vandal>(Scenes::Which::All)) vandal->SetEnabled(true);
            if (frame % 10 == 5)
                for (SceneObject* object : AllObjects()) object->SetActive(true);
            Frame::Advance(1.0f / 60);
            for (const SceneObject* object : AllObjects()) ASSERT_TRUE(object->IsAlive() && object->GetTransform().Position().IsFinite());
        }
        EXPECT_GT(Vandal::deeds, 1000);
        Vandal::depth = 100; // keeps vandals from acting during the reset
        Frame::Reset();
        Vandal::depth = 0;
    }
}
