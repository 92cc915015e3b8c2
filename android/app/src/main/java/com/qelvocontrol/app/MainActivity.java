package com.qelvocontrol.app;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
