/*
 * Checks the descriptions that let code create objects, fill their fields from JSON and call their
 * methods by name. Gun describes itself with one field for each kind of conversion under test, and
 * the classes derived from it show what a type has without a description of its own. Read turns a
 * piece of JSON into a Gun called Mortar, and the tests then look at its fields or at the error.
 * The last tests pass values to overloaded methods and follow who keeps an object alive.
 */
#include "engine/core/Assert.h"
#include "engine/core/Asset.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"

#include <gmock/gmock.h>

#include <map>

using namespace Engine;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace Armoury {

enum class Calibre { Small, Large };

struct Gun : Asset {
    static void Describe(TypeBuilder<Gun>& type) {
        // The order of the overloads matters, since the first that fits is called. With float
        // ahead of int, 2.0 would no longer reach the int version.
        type.Base<Asset>()
            .Field("Rounds", &Gun::Rounds)
            .Field("Serial", &Gun::Serial)
            .Field("Bore", &Gun::Bore)
            .Field("Paint", &Gun::Paint)
            .Field("Mounts", &Gun::Mounts)
            .Field("Prices", &Gun::Prices)
            .Method("Aim", [](Gun&, int) { return "whole"; })
            .Method("Aim", [](Gun&, float) { return "fraction"; })
            .Method("Aim", [](Gun&, const Gun&, const Action& then) { return then ? "then" : "gun"; });
    }

    std::int16_t Rounds = 0;
    std::int64_t Serial = 0;
    Calibre Bore = Calibre::Small;
    Color Paint;
    std::vector<Vec3> Mounts;
    std::map<std::string, int> Prices;
};
struct Cannon : Gun {};
struct NeverNamed : Cannon {};
struct Early : Asset {};

} // namespace Armoury

namespace {

using namespace Armoury;

// Runs during static initialization, before main, so looking up a type may not depend on other
// statics being ready.
const Type& askedBeforeMain = TypeOf<Early>();

TEST(Type, MayBeAskedForWhileTheProgramsStaticsAreMade) {
    EXPECT_THAT(FailedAssertions(), testing::IsEmpty());
    EXPECT_EQ(askedBeforeMain, TypeOf<Early>());
}

std::shared_ptr<Gun> Read(std::string_view json) {
    // The names of the enum must be known before decoding, or "Bore" could not be read from text.
    DescribeEnum<Calibre>({{"Small", Calibre::Small}, {"Large", Calibre::Large}});
    return std::static_pointer_cast<Gun>(TypeOf<Gun>().Decode({"Mortar", json, {}}));
}

TEST(Type, AClassWithoutADescriptionHasANameACreatorAndItsBasesMembers) {
    Register<Cannon>();
    const Type* type = Type::Find("Armoury.Cannon");
    ASSERT_NE(type, nullptr);
    EXPECT_EQ(Type::FindByName("Cannon"), type);
    EXPECT_EQ(type->Create()->GetType(), *type);
    EXPECT_NE(type->FindField("Rounds"), nullptr);
    EXPECT_FALSE(type->IsInstance(TypeOf<Gun>().Create().get()));
    // NeverNamed is not registered anywhere here, yet its type exists and leads to Cannon as its
    // base.
    EXPECT_EQ(NeverNamed().GetType().Base(), type);
}

TEST(Type, FillsFieldsFromText) {
    // The serial is 2 to the power of 53 plus 1, which a double cannot hold, so it is written as a
    // string. The mount given as an object names only z, and its x and y stay 0.
    const auto gun = Read(R"({"Rounds": 7, "Serial": "9007199254740993", "Bore": "Large", "Paint": "#FF000080",
                              "Mounts": [[1, 2, 3], {"z": 4}], "Prices": {"coin": 5}})");
    EXPECT_EQ(gun->Name(), "Mortar");
    EXPECT_EQ(gun->Rounds, 7);
    EXPECT_EQ(gun->Serial, 9007199254740993);
    EXPECT_EQ(gun->Bore, Calibre::Large);
    EXPECT_EQ(gun->Paint, (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(gun->Mounts, (std::vector<Vec3>{{1, 2, 3}, {0, 0, 4}}));
    EXPECT_EQ(gun->Prices.at("coin"), 5);
}

TEST(Type, RefusesWhatDoesNotFitAndNamesIt) {
    // 40000 is beyond the 32767 of a 16-bit field, 1.5 would lose its fraction, and two numbers do
    // not make a Vec3. The 100000 open brackets must end in an error and not in an exhausted
    // stack.
    const std::pair<std::string, const char*> cases[] = {{R"({"Rounds": 40000})", "Gun.Rounds"},
                                                         {R"({"Rounds": 1.5})", "Gun.Rounds"},
                                                         {R"({"Bore": "Huge"})", "\"Huge\""},
                                                         {R"({"Mounts": [[1, 2]]})", "Gun.Mounts"},
                                                         {R"({"Name": "x"})", "no field \"Name\""},
                                                         {R"({"Paint": {"asset": "png_Rust"}})", "png_Rust"},
                                                         {"{\n\"Rounds\": }", "line 2"},
                                                         {std::string(100000, '['), "too deeply"}};
    // Each message must name the asset as well as the cause, so that the faulty content can be
    // found.
    for (const auto& [json, error] : cases)
        EXPECT_THAT([&] { Read(json); }, ThrowsMessage<ContentError>(AllOf(HasSubstr("Mortar"), HasSubstr(error))));
}

TEST(Type, CallsTheFirstOverloadThatFits) {
    Register<Gun>();
    Gun gun;
    const auto aim = [&](ValueList arguments) { return CallMethod(gun, "Aim", arguments).ToString(); };
    // A number without a fraction fits int, while 2.5 is passed over there and goes on to float.
    EXPECT_EQ(aim({2.0}), "whole");
    EXPECT_EQ(aim({2.5}), "fraction");
    // A callback left out at the end arrives empty, which gives "gun" and not "then". Leaving out
    // the first argument fits no overload, as the empty list below shows.
    EXPECT_EQ(aim({&gun}), "gun");
    EXPECT_EQ(aim({&gun, ToValue(Action([] {}))}), "then");
    EXPECT_THROW(aim({"north"}), BadCast);
    EXPECT_THROW(aim({}), BadCast);
}

TEST(Value, KeepsASharedObjectAliveAndLosesAnyOther) {
    const Value shared = std::make_shared<Gun>();
    // The temporary owner destroys its Gun at the end of this line, and the value must then read
    // as none. The shared Gun above lives on because the value holds a share in it.
    const Value owned = std::make_unique<Gun>().get();
    EXPECT_NE(ValueAs<std::shared_ptr<Gun>>(shared), nullptr);
    EXPECT_TRUE(owned.IsNone());
}

} // namespace
