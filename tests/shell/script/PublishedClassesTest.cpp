/*
 * Pins down the names that scripts can reach from Lua, so that renaming or dropping one in C++
 * fails a test and not a script. The table pairs each class with a list of members in one string,
 * and the single test looks them up in a started Lua state. Names are compared letter for letter,
 * unusual spellings included, so an entry may change only together with the scripts that use it.
 * The check runs one way: a member that is published but not listed goes unnoticed.
 */
#include "tests/shell/script/BridgeFixture.h"

#include <sstream>

using namespace Engine;

namespace {

/// What shipped scripts may rely on: each class under its full name, with its members. A field that they write ends
/// in "=".
const std::pair<std::string, const char*> Published[] = {
    {"LuaManager", "Init InitStart OpenLuaSocket DoFile GetLuaModelTable GetProtoBytes GetRenderAsset ChangeQuality "
                   "RefreshHookScene GetFunction LuaGC Close"},
    {"LuaHelper",
     "GetNetworkManager GetResManager GetNetManager GetSoundManager GetAtlasManager GetLanguageManager GetLuaManager "
     "GetBattleManager GetTimersManager GetEntityManager GetPoolManager GetBulletManager GetType GetCurTimeStamp "
     "ConvertDateTime OnCallLuaFunc OnJsonCallFunc SetTimer LoadPrefabSync LoadObjectSync LoadPrefab UnLoadPrefab "
     "SpawnFromPool DeSpawnToPool PlaySFX PlaySound PlayBGM AddBuffSelf GetBattleLeftAdTime EnterHook GetWorldRect "
     "ShowGetItemTips OpenShop SetCameraColor SliderDoTo ScrollDoTo AddComponent AddPhysicsRaycaster "
     "RemovePhysicsRaycaster IsNull LuaInt64Division"},
    {"Util", "Int Float Long Random Uid GetTime Child Peer ClearMemory Log LogWarning LogError"},
    {"LuaBehaviour", "SetData OnCreate OnOpen OnHide OnOpenAgain OnClose NetResponseHandler AddClick RemoveClick "
                     "ClearClick AddButtonClick RemoveButtonClick LuaPath="},
    {"VellumLuaBehaviour", "OnOpen GetCellView GetCellViewSize GetNumberOfCells RefreshOneCell scroller="},
    {"PlayerData", "Login ToString GetTankTeamData GetDungeonTankTeamData CheckBagItem GetUnlockChapter AccountID= "
                   "Attr= Gold Ingot= LevelData MainStageId= NickName SocialID= StrengthDetail SuitSkills= TankDatas="},
    {"ModelCenter", "TableMgr"},
    {"ControllerCenter", "Init"},
    {"DataManager", "Init"},
    {"GameCommandEvent", "GameAcceptPrivacyEvent GameInitSdkEvent GameLoadingEvent GameLoginEvent GameSettingEvent "
                         "GameUserReLoginEvent"},
    {"BinderCommandEvent", "LoginFaceook LoginFalier LoginGameCenter LoginGooglePlay LoginSuccess MoneyChange"},
    {"UserDeviceData", "New m_DeviceID m_TimeZone"},
    {"LumoFramework.BattleClearInGameDataSignal", "Dispatch AddListener"},

    {"TankSettingBusinessData", "BundleVersionCode= ResourceVersion= Version="},
    {"ModelConst", "PLAYER_DATA SETTING_DATA SCENEDATTLE_DATA SKILLBULLETlINEAR_DATA Sound_DATA"},
    {"GlobalBusinessDataList", "Get"},
    {"MonsterBusinessData", "ID= Chapter= ActorId= Lv= Beahvior= BossDescription= BuffID= MonsterDrop= "
                            "BarrierMonsterPer= BarrierMonsterPool="},
    {"PassiveSkillPoolBusinessData", "ID= PoolID= Lv= PassiveSkillID= Weight= Cost="},

    {"Com.Orvanta.Online.Message.Proto.RewardInfo",
     "New RewardId= RewardNum= RewardIdFieldNumber RewardNumFieldNumber Parser Descriptor Clone Equals GetHashCode "
     "ToString WriteTo CalculateSize MergeFrom"},
    {"LumoFramework.ErrorConstants", "PARAM_ERROE ACCOUNT_DEVICE_LOGIN BATTLE_REPORT_ERROR"},

    {"LumoFramework.ResourcesManager",
     "Execute Shut Initialize InitializeBundleMap InitializeAtlasMap CheckUpdate InitManifest GetBundleName "
     "GetAtlasName LoadAssetSync LoadAsset IncreaseRefCount LoadAssetAsync LoadAssetBundleAsync LoadBundleSync "
     "UnloadAllAssetBundle UnloadUnusedAssetBundle UnloadViewConstBundle UnloadAssetBundle ActionMotorObject"},
    {"LumoFramework.AtlasManager", "GetAtlasSprite GetSprite GetSpriteSync"},
    {"LumoFramework.SceneLoadManager", "SetResourceManager LoadSceneAsync"},
    {"LumoFramework.NetworkManager",
     "Init Execute Pause Shut SetHttpClient SetHttpUrl SendHttpMessage SetHttpHandler SetHttpResponseHandler "
     "RemoveHttpHandler Connect Reconnect WSDisconnect SetSocketHandler RemoveSocketHandle SetSocketResponseHandler "
     "SendSocketMessage SendDelayedMessages SetConnectedCallback SwsClient"},

    {"LumoFramework.InjectorFactory", "ToSingleton GetInstance GetInstanceInLua CreateFromValue Singletons"},
    {"LumoFramework.IModule", "Init Execute FixedUpdate Shut Pause"},
    {"LumoFramework.BaseControllerCenter",
     "RegCommandGroup UnRegisteredAll FindModule Init Pause Execute FixedUpdate Release Channel"},
    {"LumoFramework.BaseModelCenter", "Init Channel DataMgr"},
    {"LumoFramework.BaseDataManager",
     "Init RegProcesser SetBusinessData GetBusinessData Channel Processer BusinessObjects"},
    {"LumoFramework.BaseBusinessObject", "New"},
    {"LumoFramework.CommandChannel", "GetInstance"},
    {"LumoFramework.BaseCommandChannel",
     "RegCommandGroup PostCommand PostEventCommand SignalMapper EventMapper EventDispatcher"},
    {"LumoFramework.BaseSignal", "Dispatch GetTypes AddListener AddOnce RemoveListener BaseListener OnceBaseListener"},
    {"LumoFramework.Signal", "Dispatch GetTypes AddListener AddOnce RemoveListener Listener OnceListener"},
    {"LumoFramework.PlaySFXSignal", "Dispatch GetTypes AddListener AddOnce RemoveListener Listener OnceListener"},
    {"LumoFramework.Mapper", "Map GetMapping GetAllMapping AddMappingProcessor GetRawMapping OnRemove RemoveKey "
                             "RemoveValue ResolveMapping UnMap"},
    {"LumoFramework.EventDispatcher",
     "GetRawMapping Map Dispatch AddListener RemoveListener HasListener UpdateListener "
     "AddTriggerable RemoveTriggerable Trigger ReleaseEvent Triggerables"},
    {"LumoFramework.TmEvent", "type target data retain Retain Release Clear"},
    {"LumoFramework.TimersManager", "SetTimer SetLoopableTimer ClearTimer GetTimerByName ResetTimer deltaTime "
                                    "deltaFrameCount totalFrameCount deltaTimeType"},
    {"LumoFramework.ObjectPoolManager",
     "SetResourceManager Spawn Despawn Destroy PreloadInstances UnloadAllAssets Shut GetDesInfo m_ObjectPools"},
    {"LumoFramework.SoundManager",
     "SetResourceManager PlayBGM IsPlayingMusic StopBGM GetPlayingMusicName ChangeBGM BgmPause BgmUnPause PlaySFX "
     "PlaySFXByVolume PlaySFXFree PlaySFXAtPoint PlayLoopSFX SetLoopSFXVolume StopLoopSFX StopSFX PauseSFX UnPauseSFX "
     "BgmVolume= SfxVolume= BgmEnable= SfxEnable= IsPuase m_PlayingSFXCount="},
    {"LumoFramework.UPlayerPrefs",
     "HasKey DeleteKey DeleteAll SetString SetInt SetFloat SetLong SetBool GetString GetInt GetFloat GetLong "
     "GetLongString GetBool SetStringArray SetIntArray SetLongArray GetStringArray GetIntArray GetLongArray"},

    {"LumoFramework.UIManager",
     "Init InitCameraStack InitNetHandler SetGuideCamera MainLayerParent DialogLayerParent TipsLayerParent ShowUI "
     "ShowUISync ShowUIAssignLayer GetUI AddUI RemoveUI CloseUI ClearPopUI ChangeUILayer ResetUILayer CloseTopUI "
     "AddAutoOpenPanel ClearAutoOpenPanel AutoPopPanel GetAtlasSprite GetSprite GetUIScreenPos GetQualityColor PoolMgr "
     "ResMgr UIRoot= UICamera= UICameraBlur= ModelRoot= AutoSwitchPage="},
    {"LumoFramework.View", "OnInitData ControllerCenter ModelCenter ViewCenter PoolMgr"},
    {"LumoFramework.UIBase", "SetData Init OnCreate OnOpen OnHide OnOpenAgain OnClose NetResponseHandler Close "
                             "SetCloseCallback Layer= Status= UIName= MutiShow= OpenSound= m_CloseCallback="},
    {"LumoFramework.UILayer", "Main Dialog Tips Toast Guide"},
    {"LumoFramework.UIOpenType", "Replace Stack OverLay"},
    {"LanguageManager", "Init ClearData InitData Get LanguageTypeList AddLanguage LanguageType= SetDefault "
                        "GetLanguageType GetMaterial GetCurLangDefaultLineSpacing SetFirstLanguageType SetLanguageType "
                        "m_FontAsset="},
    {"LumoFramework.TouchEventTrigger",
     "Get parameter= onEventData isClickTime= isClickLog= onClick= onDown= onEnter= onExit= onUp= onSelect= "
     "onUpdateSelect= onBeginDrag= onEndDrag= onCancel= onDeselect= onDrop= onMove= onScroll="},
    {"LumoFramework.TouchScrollRect", "curScale="},
    {"LumoFramework.CircleImage", "segementCount= beginRadian="},
    {"LumoFramework.RectMask", "Mask"},
    {"LumoFramework.MaskFilter", "target="},
    {"LumoFramework.GuideMask", "SetTarget"},
};

using PublishedClasses = BridgeFixture;

// Takes each listed word through up to three questions: is it a field, is it `New`, or is it a
// function? The field lookup comes first, and the last branch takes whatever is left, so a
// misspelt word ends there and fails as a missing function. The checks are EXPECTs, so one run
// reports all the gaps, each with the class and member in its message, instead of stopping at the
// first.
TEST_F(PublishedClasses, AreReachableWithTheirMembers) {
    // The lookups below go through the Lua state, so the bridge has to be running first. No script
    // is needed, because only the published classes are examined.
    Start();
    for (const auto& [name, members] : Published) {
        // The name is handed over whole, so "LumoFramework.UIBase" with its dot is found in the
        // same way as a plain "Util". The result is null if nothing of that name is a type, for
        // example if the global is an ordinary table.
        const Type* type = m_Lua.State().GetGlobal(name).AsType();
        EXPECT_TRUE(type) << name;
        // For a class that wasn't found the list is replaced by an empty one. The inner loop then
        // has no words, and `type` is not dereferenced while null; the class is reported once and
        // the test goes on to the next entry.
        std::istringstream words(type ? members : "");
        // Words are separated by whitespace alone. The longer lists are written as several
        // adjacent literals, which the compiler joins without adding anything, so each piece but
        // the last must end in a space. Otherwise the last word of one line and the first of the
        // next would merge into one name that no class has.
        for (std::string member; words >> member;) {
            // Has to be read before the mark is cut off in the next step, since the bare name no
            // longer tells whether scripts write the field.
            const bool written = member.ends_with('=');
            // The bool counts as 0 or 1, so the mark goes only where there is one: "LuaPath="
            // shrinks from 8 characters to the 7 of "LuaPath", and "Gold" keeps its 4.
            member.resize(member.size() - written);
            // A field with the mark needs a setter; one without it passes whether or not it can be
            // written, so the list states the least that scripts need. `New` is tried out by
            // calling it without arguments, so a class that lists it must be constructible that
            // way, and the result must not be null. Everything else must resolve as a function
            // under its dotted path, and there a "=" is a failure in itself, because only fields
            // can be written.
            if (const FieldInfo* field = type->FindField(member))
                EXPECT_TRUE(!written || field->Set) << name << "." << member << " is read-only";
            else if (member == "New")
                EXPECT_EQ(Eval("IsNull(" + name + ".New())"), "false");
            else
                EXPECT_TRUE(!written && m_Lua.GetFunction(name + "." + member)) << name << "." << member;
        }
    }
}

} // namespace
