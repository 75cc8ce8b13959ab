/*
 * Checks how described C++ types look from Lua: members, overloads, enums, object lifetimes,
 * vectors, callbacks and errors. A few sample types are registered by the fixture, which also
 * publishes one object as the global "pet". The tests run short Lua texts and compare the printed
 * value or the error message, and often look at the C++ object afterwards as well.
 */
#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "tests/engine/script/ScriptFixture.h"
#include "tests/support/Allocations.h"

using namespace Engine;

namespace Zoo {

enum class Mood { Calm = 1, Wild = 2 };

struct Animal : Object {
    enum class Size { Small = 7 };

    // The three forms of "Eat" return different texts, so the result tells which one the arguments
    // selected. "Sum" returns how many arguments arrived, and "IsNone" whether an object arrived
    // as null.
    static void Describe(TypeBuilder<Animal>& type) {
        type.Field("Legs", &Animal::Legs)
            .Field("Id", &Animal::Id)
            .Field("Meals", &Animal::Meals)
            .Field("Home", &Animal::Home)
            .Field("Call", &Animal::Call)
            .Property("Double", [](const Animal& animal) { return animal.Legs * 2; })
            .Constant("Kingdom", "animals")
            .StaticProperty(
                "Count", [] { return count; }, [](int value) { count = value; })
            .Method("Eat", [](Animal&, int) { return "number"; })
            .Method("Eat", [](Animal&, const std::string& food) { return "text of " + std::to_string(food.size()); })
            .Method("Eat", [](Animal&, Vec3) { return "vector"; })
            .Method("Listen", [](Animal& animal, Action listener) { animal.Heard.Add(listener); })
            .Method("Ignore", [](Animal& animal, Action listener) { animal.Heard.Remove(listener); })
            .Static("Sum", [](MoreArguments all) { return all.Values.size(); })
            .Static("IsNone", [](Object* object) { return object == nullptr; })
            .Static("Visit", [](Action visit) {
                // Lives only as long as this call. If an error left the function without running
                // destructors, `lastGuard` would not expire, and that is what the test looks at.
                const auto guard = std::make_shared<int>();
                lastGuard = guard;
                visit();
                // Reached only when the script function returned normally; if it raised an error,
                // `visit` has already thrown.
                throw std::runtime_error("bitten");
            });
    }

    // One value for the whole process, also reached through derived classes as Zoo.Bird.Count.
    static inline int count = 0;
    static inline std::weak_ptr<int> lastGuard;
    int Legs = 4;
    // Wider than a Lua number can hold exactly, so large values travel as text.
    std::int64_t Id = 0;
    std::vector<int> Meals;
    Rect Home;
    Callback<int(int)> Call;
    // Not described as a field; scripts reach it only through "Listen" and "Ignore".
    Event<> Heard;
};

// Naming the base is what gives scripts the members of `Animal` on a bird.
struct Bird : Animal {
    static void Describe(TypeBuilder<Bird>& type) {
        type.Base<Animal>().Method("Sing", [](Bird&) { return "la"; });
    }
};

// Has no description of its own and isn't registered. Scripts use it as a bird, yet error messages
// call it Sparrow.
struct Sparrow : Bird {};
// Must not be registered by the fixture, because one test first expects its name to be nil.
struct Latecomer : Animal {};

} // namespace Zoo

namespace {

struct Binding : ScriptFixture {
    // The base constructor has already published the classes, so the types registered here reach a
    // state that is already running.
    Binding() {
        DescribeEnum<Zoo::Animal::Size>({{"Small", Zoo::Animal::Size::Small}});
        DescribeEnum<Zoo::Mood>({{"Calm", Zoo::Mood::Calm}, {"Wild", Zoo::Mood::Wild}});
        Register<Zoo::Animal, Zoo::Bird>();
        m_State->SetGlobal("pet", &m_Pet);
    }

    // Belongs to the fixture, not to the script state. As a member of the derived class it is
    // destroyed before the state, which then still holds a reference to an object that is gone.
    Zoo::Sparrow m_Pet;
};

TEST_F(Binding, ReachesMembersOfClassesBasesAndUndescribedSubclasses) {
    Run("pet.Legs = 2; pet.Meals = { 5, 6 }; pet.Home = { x = 1, width = 3 }; Zoo.Bird.Count = 9");
    EXPECT_EQ(m_Pet.Legs, 2);
    EXPECT_EQ(m_Pet.Meals, (std::vector{5, 6}));
    EXPECT_EQ(Zoo::Animal::count, 9);
    // Lists count from 1 in Lua, so Meals[1] is 5. The zero byte in 'a\0b' counts towards the
    // length 3, and the trailing nil is the ninth argument of Sum. pet:Sum(1) gives 1, so a static
    // function called with a colon doesn't receive the object. Reading an unknown member gives
    // nil, though writing one is an error.
    ExpectValues({{"pet.Double", "4"},
                  {"pet.Meals[1]", "5"},
                  {"pet.Home.width", "3"},
                  {"pet:Sing()", "la"},
                  {"pet:Eat(1)", "number"},
                  {"pet:Eat('a\\0b')", "text of 3"},
                  {"pet:Eat(Engine.Vec3(1, 2, 3))", "vector"},
                  {"Zoo.Animal.Eat(pet, 1)", "number"},
                  {"Zoo.Animal.Sum(1, 2, 3, 4, 5, 6, 7, 8, nil)", "9"},
                  {"pet:Sum(1)", "1"},
                  {"pet.Sum(1, 2)", "2"},
                  {"Zoo.Animal.Kingdom", "animals"},
                  {"Zoo.Mood.Wild", "2"},
                  {"Zoo.Animal.Size.Small", "7"},
                  {"Zoo.Bird.New():Sing()", "la"},
                  {"Zoo.Bird", "Zoo.Bird"},
                  {"pet.Unknown", "nil"},
                  {"Zoo.Animal.Legs", "nil"}});
}

TEST_F(Binding, MistakesAreErrorsThatNameThePlace) {
    // Each text is only a part of the message. 1.5 must be refused rather than rounded, and an
    // Animal is no Bird. The file handle and the coroutine are Lua values that don't come from the
    // binding; they must be turned down like any other wrong argument, not read as an object.
    ExpectErrors({{"pet.Legs = 1.5", "script:1: Sparrow.Legs: 1.5 doesn't fit int"},
                  {"pet.Double = 1", "Sparrow.Double is read-only"},
                  {"pet.Tail = 1", "Sparrow has no field \"Tail\""},
                  {"Zoo.Animal.Kingdom = 1", "read-only"},
                  {"pet:Eat(true)", "no form of Animal.Eat takes (true)"},
                  {"pet.Sing()", "with \":\""},
                  {"pet.Sing(Zoo.Animal())", "no form of Bird.Sing"},
                  {"pet.Sing(io.stdout)", "no form of Bird.Sing"},
                  {"Zoo.Animal:IsNone(pet)", "call it with \".\""},
                  {"pet.Meals = coroutine.create(print)", "is no table"},
                  {"pet.Meals = { pet.Meals }", "doesn't fit"},
                  {"pet:Eat(io.stdout)", "no form of Animal.Eat"},
                  {"Engine.Transform.New()", "is a component"},
                  {"Zoo.Mood.New()", "can't be created"},
                  {"return Engine.Vec3() ", "no form"},
                  {"return Engine.Vec3(1, 2, 3) + 1", "can't compute (1, 2, 3) + 1"}});
}

// The same state sees the class as soon as it is registered, without being published again.
TEST_F(Binding, ClassesRegisteredLaterAppear) {
    EXPECT_EQ(Eval("Zoo.Latecomer"), "nil");
    Register<Zoo::Latecomer>();
    EXPECT_EQ(Eval("Zoo.Latecomer().Legs"), "4");
}

TEST_F(Binding, IntegersBeyondTheExactRangeTravelAsText) {
    // 2^53 is the last value that passes as a number. A double can't tell 2^53 + 1 from 2^53, so
    // from there on, in both directions, the script gets a string.
    const std::pair<std::int64_t, const char*> cases[] = {
        {1ll << 53, "number"}, {(1ll << 53) + 1, "string"}, {-(1ll << 53) - 1, "string"}, {INT64_MIN, "string"}};
    for (const auto& [id, kind] : cases) {
        m_Pet.Id = id;
        // Writes 0 in between, so the check below can't pass on the old value.
        EXPECT_EQ(Run("local id = pet.Id; pet.Id = 0; pet.Id = id; return type(id)"), Value(kind)) << id;
        EXPECT_EQ(m_Pet.Id, id);
    }
}

TEST_F(Binding, AnObjectIsTheSameKeyEachTimeAndItsSuccessorIsNot) {
    auto first = std::make_unique<Zoo::Animal>();
    m_State->SetGlobal("a", first.get());
    Run("seen = { [a] = true }; collectgarbage()");
    // Passing the same pointer a second time must yield the same table key, even after a
    // collection.
    m_State->SetGlobal("b", first.get());
    EXPECT_EQ(Eval("seen[b]"), "true");

    first.reset();
    const Zoo::Animal successor; // takes the freed handle slot
    m_State->SetGlobal("c", &successor);
    // The old reference counts as null and is passed to C++ as a null pointer, but reaching for
    // one of its members is an error that names the type.
    ExpectValues({{"seen[c]", "nil"},
                  {"a == c", "false"},
                  {"IsNull(a)", "true"},
                  {"IsNull(c)", "false"},
                  {"IsNull(nil)", "true"},
                  {"Zoo.Animal.IsNone(a)", "true"}});
    ExpectErrors({{"return a.Legs", "the Animal is gone"}, {"a:Eat(1)", "the Animal is gone"}});
}

TEST_F(Binding, AnObjectThatIsGoneCrossesAsNilAndNone) {
    SceneObject& door = SceneObject::Create("Door");
    // Taken while the object lives, so it later refers to something that is gone.
    const Value held = &door;
    m_State->SetGlobal("door", held);
    m_State->SetGlobal("Get", ToValue(Callback<Value()>([held] { return held; })));
    Run("model = { frame = door.Transform }; function Types(a, list) return type(a) .. type(list[1]) end");
    door.DestroyNow();

    // Tries the dead object as an argument, inside a list, as a table field read from C++ and as
    // the result of a callback: each time it arrives as nothing. Inside Lua, two references to
    // different dead objects compare equal, but neither equals a living one.
    EXPECT_EQ(m_State->GetFunction("Types")->Call(held, ValueList{held}), Value("nilnil"));
    EXPECT_EQ(m_State->GetTable("model")->Get("frame"), Value());
    ExpectValues({{"Get()", "nil"}, {"door == model.frame", "true"}, {"door == pet", "false"}});
}

TEST_F(Binding, ScriptsKeepSharedObjectsAliveUntilTheyDropThem) {
    // The handle only watches. The global "kept" alone keeps the bird, so it survives the first
    // collection and not the second.
    const Handle<Object> made = Run("kept = Zoo.Bird(); return kept").AsObject();
    m_State->Collect();
    EXPECT_TRUE(made);
    Run("kept = nil");
    m_State->Collect();
    EXPECT_FALSE(made);
}

TEST_F(Binding, AClassStandsForItsType) {
    m_State->SetGlobal("object", &SceneObject::Create("Door"));
    // A class works as an argument wherever a type is wanted, with the same result as its name.
    EXPECT_EQ(Eval("object:GetComponent(Engine.Transform) == object:GetComponent('Transform')"), "true");
    EXPECT_EQ(Run("return Zoo.Bird").AsType(), &TypeOf<Zoo::Bird>());
}

TEST_F(Binding, VectorsCompute) {
    // Writes one component of c, so its Length of 5 shows that a vector's fields can be changed in
    // place.
    Run("V = Engine.Vec3; a, b = V(1, 2, 3), V(4, 6, 8); c = V(0, 0, 0); c.y = 5");
    ExpectValues({{"a + b", "(5, 8, 11)"},
                  {"b - a", "(3, 4, 5)"},
                  {"2 * a == a * 2", "true"},
                  {"a == b", "false"},
                  {"b / 2", "(2, 3, 4)"},
                  {"-a", "(-1, -2, -3)"},
                  {"c.Length", "5"},
                  {"Engine.Vec2(1, 2) * 3", "(3, 6)"},
                  {"(Engine.Quat.FromEuler(V(0, 90, 0)) * V(0, 0, 1)).x > 0.999", "true"}});
}

TEST_F(Binding, FunctionsKeepTheirIdentityBothWays) {
    // The function crosses twice, once to be added and once to be removed. Both crossings must
    // compare equal, or the removal would find nothing and the count would reach 2.
    Run("heard = 0; function Hear() heard = heard + 1 end; pet:Listen(Hear)");
    m_Pet.Heard();
    Run("pet:Ignore(Hear)");
    m_Pet.Heard();
    EXPECT_EQ(Eval("heard"), "1");

    // The other direction: a C++ function goes to the script, is written back and must still equal
    // the one it started as.
    const Callback<int(int)> twice = m_Pet.Call = [](int number) { return number * 2; };
    EXPECT_EQ(Run("local call = pet.Call; pet.Call = call; return call(21)"), Value(42));
    EXPECT_EQ(m_Pet.Call, twice);
}

TEST_F(Binding, ErrorsCrossCompiledCodeWithoutSkippingItsObjects) {
    // The third case calls itself through C++ without end, so it must be stopped with an error
    // before the native stack runs out.
    ExpectErrors({{"Zoo.Animal.Visit(function() end)", "bitten"},
                  {"Zoo.Animal.Visit(function() error('fled') end)", "fled"},
                  {"local function Again() Zoo.Animal.Visit(Again) end; Again()", "nested too deeply"}});
    EXPECT_TRUE(Zoo::Animal::lastGuard.expired());
    // The same error also has to be caught inside a coroutine, where pcall returns false.
    EXPECT_EQ(Eval("coroutine.wrap(pcall)(Zoo.Animal.Visit, function() end)"), "false");
}

TEST_F(Binding, ACallOutAndBackAllocatesNothing) {
    Run("function Step(animal, legs) animal.Legs = legs; animal:Listen(nil); return animal.Double end");
    const ScriptFunctionPtr step = m_State->GetFunction("Step");
    // Warms up the path. The counted call passes an object and a number, writes a field, calls a
    // method and reads a property. The final 3 shows that it really ran.
    step->Call(m_Pet, 1);
    EXPECT_EQ(AllocationsOf([&] { step->Call(m_Pet, 3); }), 0u);
    EXPECT_EQ(m_Pet.Legs, 3);
}

} // namespace
