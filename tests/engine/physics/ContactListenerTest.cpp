/*
 * Checks contact callbacks by letting each listener write its events into one string, which Step()
 * returns and empties after running a fixed step. Capsules stand at the origin unless told
 * otherwise, so they overlap from the start and the first step reports them as begun. The strings
 * are compared whole, which pins the order of the callbacks as well as their number.
 */
#include "engine/physics/ContactListener.h"

#include "engine/core/Loop.h"
#include "engine/physics/Layers.h"
#include "tests/engine/physics/Solids.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

using namespace Engine;

namespace {

class Contacts : public testing::Test {
protected:
    static Collider& Solid(std::string name, Vec3 position = {}) {
        return PlaceCollider<CapsuleCollider>(position, std::move(name));
    }

    /// Its contacts go into the story as "a+b" (began), "a=b" (stayed) and "a-b" (ended).
    ContactListener& Listening(const std::string& name, bool isTrigger = true) {
        Collider& collider = Solid(name);
        collider.SetIsTrigger(isTrigger);
        auto& listener = collider.GetObject().AddComponent<ContactListener>();
        // Only Ended passes a pointer, which is null once the other collider is destroyed; that is
        // when "?" is written.
        const auto tell = [=, this](const char* what, Collider* other) {
            m_Story += (m_Story.empty() ? "" : " ") + name + what + (other ? other->GetObject().Name() : "?");
        };
        listener.Began.Add([=](Collider& other) { tell("+", &other); });
        listener.Stayed.Add([=](Collider& other) { tell("=", &other); });
        listener.Ended.Add([=](Collider* other) { tell("-", other); });
        return listener;
    }

    std::string Step() {
        Loop::FixedSteps();
        return std::exchange(m_Story, "");
    }

    std::string m_Story;
};

TEST_F(Contacts, BeginStayAndEndOnBothSides) {
    Transform& a = Listening("a").GetTransform();
    Listening("b", false);
    EXPECT_EQ(Step(), "a+b b+a");
    EXPECT_EQ(Step(), "a=b b=a");
    // The axes are now 1.13 apart, more than the two radii of 0.5 together, while along x and z
    // the distance is only 0.8.
    a.SetPosition({0.8f, 0, 0.8f}); // the bounds still overlap
    EXPECT_EQ(Step(), "a-b b-a");
    EXPECT_EQ(Step(), "");
}

TEST_F(Contacts, NeedATriggerAnotherObjectAndLayersThatCollide) {
    Listening("a", false).GetObject().AddComponent<BoxCollider>().SetEnabled(false);
    Solid("solid");
    Collider& trigger = Solid("trigger");
    trigger.SetIsTrigger(true);
    trigger.GetObject().SetLayer(Layers::Bullet);
    // Neither pair may report: "a" and "solid" are both no triggers, and the trigger's layer is
    // kept from Default. The second call names the layers the other way round, so the setting must
    // hold for both orders.
    Layers::SetCollide(Layers::Bullet, Layers::Default, false);
    EXPECT_EQ(Step(), "");
    Layers::SetCollide(Layers::Default, Layers::Bullet, true);
    EXPECT_EQ(Step(), "a+trigger");
}

TEST_F(Contacts, ComeInTheOrderOfEnabling) {
    Listening("a");
    Collider& first = Solid("x");
    Solid("y").GetObject().SetLayer(9);
    Solid("z");
    // Enabling again puts "x" behind "z", although it was created first.
    first.SetEnabled(false);
    first.SetEnabled(true);
    EXPECT_EQ(Step(), "a+y a+z a+x");
}

TEST_F(Contacts, EndWhenTheOtherIsPooledOrDestroyed) {
    Listening("a");
    SceneObject& other = Solid("b").GetObject();
    Step();
    // Switching off and on between two steps counts as an end and a new beginning, not as a stay.
    // The pooled collider still exists and can be named; the destroyed one can't.
    other.SetActive(false);
    other.SetActive(true);
    EXPECT_EQ(Step(), "a-b a+b");
    other.DestroyNow();
    EXPECT_EQ(Step(), "a-?");
}

TEST_F(Contacts, ACallbackMayRemoveOthers) {
    ContactListener& eraser = Listening("a");
    SceneObject& b = Listening("b").GetObject();
    SceneObject& c = Solid("c").GetObject();
    eraser.Began.Add([&](Collider&) {
        b.SetActive(false);
        c.DestroyNow();
    });
    // The story is written before the erasing callback runs, so "a+b" appears, but "b+a" and "a+c"
    // are dropped. The next step ends only the contact with "b", as the one with "c" never began.
    EXPECT_EQ(Step(), "a+b");
    EXPECT_EQ(Step(), "a-b");
}

TEST_F(Contacts, ACallbackMayPoolAndReuseItsOwnObject) {
    ContactListener& bullet = Listening("a");
    Solid("b");
    Solid("c");
    bullet.Began.Add([&](Collider&) {
        bullet.GetObject().SetActive(false);
        bullet.GetObject().SetActive(true);
    });
    // Pooling itself at the first contact cancels the rest of the step, so "c" is never reached,
    // and the next step begins afresh without an "a-b".
    EXPECT_EQ(Step(), "a+b");
    EXPECT_EQ(Step(), "a+b");
}

TEST_F(Contacts, AFailingCallbackStopsNoOther) {
    Listening("a").Began.Add([](Collider&) { throw std::runtime_error("broken"); });
    Listening("b");
    const LogCapture log;
    EXPECT_EQ(Step(), "a+b b+a");
    EXPECT_TRUE(log.Has("broken"));
}

TEST_F(Contacts, ASteadyStepAllocatesNothing) {
    PlaceBox({}).SetIsTrigger(true);
    int stays = 0;
    Solid("a").GetObject().AddComponent<ContactListener>().Stayed.Add([&](Collider&) { ++stays; });
    // Two steps warm up the buffers and give the first stay; the ten measured steps bring the
    // count to 11.
    Loop::FixedSteps(2);
    EXPECT_EQ(AllocationsOf([] { Loop::FixedSteps(10); }), 0u);
    EXPECT_EQ(stays, 11);
}

} // namespace
