/*
 * Checks how InjectorFactory makes, registers, finds and starts objects. The local types are the
 * cases: Door has two subclasses that share an interface, Broken throws from its constructor and
 * Motor counts its starts. Registered objects are shared state, and the tests use the same types
 * over again while expecting none to be registered at first, so a run in one process needs the
 * registry emptied between them.
 */
#include "framework/core/InjectorFactory.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct IOpens {
    virtual ~IOpens() = default;
};
struct Door : Object {
    explicit Door(int width = 1) : Width(width) {}
    int Width;
};
struct Gate : Door, IOpens {};
struct Hatch : Door, IOpens {};
struct Broken : Object {
    Broken() { throw std::runtime_error("stuck"); }
};
struct Motor : Object, IStartable {
    void Start() override { ++Starts; }
    int Starts = 0;
};

TEST(Injector, ASingletonIsMadeOnceWithTheFirstArguments) {
    Door* door = InjectorFactory::ToSingleton<Door>(3);
    EXPECT_EQ(InjectorFactory::ToSingleton<Door>(5), door);
    EXPECT_EQ(door->Width, 3);
    EXPECT_EQ(InjectorFactory::GetInstance<Door>().get(), door);
    EXPECT_EQ(InjectorFactory::GetInstance("Door"), door);
}

TEST(Injector, AnObjectStandsForItsClassAndIsNotRegisteredItself) {
    const Gate example;
    const Object* gate = InjectorFactory::ToSingleton(example);
    EXPECT_TRUE(gate && gate != &example);
    EXPECT_EQ(InjectorFactory::ToSingleton<Gate>(), gate);
}

TEST(Injector, AnUnregisteredTypeGivesANewObjectEachTimeButItsNameNothing) {
    const auto first = InjectorFactory::GetInstance<Door>();
    ASSERT_TRUE(first);
    EXPECT_NE(InjectorFactory::GetInstance<Door>(), first);
    EXPECT_EQ(InjectorFactory::GetInstance("Door"), nullptr);
    EXPECT_TRUE(InjectorFactory::Singletons().empty());
    EXPECT_THROW(InjectorFactory::Get<Door>(), std::logic_error);
}

TEST(Injector, ABaseFindsTheFirstRegisteredSubclassUntilItHasItsOwn) {
    EXPECT_EQ(InjectorFactory::Find<Door>(), nullptr);
    Hatch* hatch = InjectorFactory::ToSingleton<Hatch>();
    InjectorFactory::ToSingleton<Gate>();
    // Hatch was registered before Gate, so both the base class and the interface resolve to it.
    EXPECT_EQ(InjectorFactory::Find<Door>(), hatch);
    EXPECT_EQ(InjectorFactory::GetInstance<IOpens>().get(), hatch);

    // Find gave the Hatch for Door, yet ToSingleton still makes a plain Door. From then on the
    // exact class wins over the older subclass.
    Door* door = InjectorFactory::ToSingleton<Door>();
    EXPECT_EQ(InjectorFactory::Find<Door>(), door);
}

TEST(Injector, AFailedCreationIsLoggedOnceAndNotTriedAgain) {
    const LogCapture log;
    EXPECT_EQ(InjectorFactory::ToSingleton<Broken>(), nullptr);
    EXPECT_EQ(InjectorFactory::ToSingleton(TypeOf<Broken>()), nullptr);
    // GetInstance makes a new object for an unregistered type, but here the failure is remembered,
    // so the constructor does not run again and the log keeps a single line.
    EXPECT_EQ(InjectorFactory::GetInstance<Broken>(), nullptr);
    EXPECT_THAT(log.Errors(), testing::ElementsAre("stuck"));
}

TEST(Injector, OneWhoseCreationRegistersItsTypeIsStillAnswered) {
    struct Twin : Door {
        // The outer object, with width 2, registers an inner one with width 1 before its own
        // constructor ends. The caller still gets the outer one, the registry keeps the inner one,
        // and the clash is logged once.
        explicit Twin(int width) : Door(width) {
            if (width > 1)
                InjectorFactory::ToSingleton<Twin>(1);
        }
    };
    const LogCapture log;
    EXPECT_EQ(InjectorFactory::ToSingleton<Twin>(2)->Width, 2);
    EXPECT_EQ(InjectorFactory::Get<Twin>().Width, 1);
    EXPECT_EQ(log.Errors().size(), 1u);
}

TEST(Injector, StartsWhatItCreates) {
    EXPECT_EQ(InjectorFactory::GetInstance<Motor>()->Starts, 1);
    InjectorFactory::ToSingleton<Motor>();
    // The second call returns the registered Motor without starting it again, so the count stays
    // at 1.
    EXPECT_EQ(InjectorFactory::ToSingleton<Motor>()->Starts, 1);
}

} // namespace
